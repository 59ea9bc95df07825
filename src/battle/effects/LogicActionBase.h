// An action that a status effect runs on an event such as a hit. Acts on the fighter with the effect, on the
// other fighter of the event, such as the attacker, or on fighters around one of them.
#pragma once

#include "battle/data/PuppetCheckCondition.h"
#include "battle/effects/ConditionArgs.h"
#include "battle/effects/StatusEffect.h"

namespace battle {

class LogicActionBase : public engine::Component {
 public:
  enum class ActionTarget : int32_t {
    Self,
    Target,
    Puppet,
    OpposInTargetRadius,  // the event's other fighter, and its friends within `oppoRadius`
    OpposInSelfRadius,
    FriendsInSelfRadius
  };
  static void Describe(engine::TypeBuilder<LogicActionBase>& type);

  ActionTarget actionTarget = ActionTarget::Self;
  LFloat oppoRadius;
  PuppetCheckCondition puppetCondition;

  void HandleInit(FightableCharacter& character, StatusEffect& effect);
  // `self` carries the status effect; `target` may be null.
  void HandleExecute(FightableCharacter* self, FightableCharacter* target, const ActionArgs& args);

 protected:
  LogicActionBase() = default;
  virtual bool needTarget() const { return true; }
  virtual void Init(FightableCharacter& /*character*/) {}
  virtual void Execute(FightableCharacter& /*character*/, const ActionArgs& /*args*/) {}
  // Called in place of `Execute(character, args)` when `needTarget` is false: once, not for each target.
  virtual void Execute(FightableCharacter* /*self*/, FightableCharacter* /*target*/,
                       const ActionArgs& /*args*/) {}

  const StatusEffectData* effectData() const { return statusEffect ? statusEffect->effectData : nullptr; }
  engine::SceneObject* ownerObject() const { return statusEffect ? statusEffect->owner.Get() : nullptr; }
  std::string effectName() const { return statusEffect ? statusEffect->name : std::string(); }
  engine::Ref<StatusEffect> statusEffect;

 private:
  void GetActionTargets(FightableCharacter* self, FightableCharacter* target,
                        std::vector<FightableCharacter*>& list) const;
};

}  // namespace battle
