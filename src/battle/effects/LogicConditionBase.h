// A node in a tree of conditions. It holds when its own test holds and, if there are nodes below it, one of
// these does.
#pragma once

#include "battle/effects/ConditionArgs.h"
#include "battle/effects/StatusEffect.h"

namespace battle {

class LogicConditionBase : public engine::Component {
 public:
  enum class CheckTarget : int32_t { Self, Target };
  static void Describe(engine::TypeBuilder<LogicConditionBase>& type);

  bool invertResult = false;
  CheckTarget checkTarget = CheckTarget::Self;
  std::vector<engine::Ref<LogicConditionBase>> subConditions;

  void HandleInit(FightableCharacter& character, StatusEffect& effect);
  // `self` carries the status effect.
  bool HandleEvaluate(FightableCharacter* self, const ConditionArgs& args) const;
  void UpdateStatus(FightableCharacter& character);
  // The battle events that this node and those below it ask for.
  BattleEventFlag GetBattleEvents() const;

 protected:
  LogicConditionBase() = default;
  virtual bool canInvertResult() const { return true; }
  virtual bool allowSpecifyCheckTarget() const { return true; }
  virtual void Init(FightableCharacter& /*character*/) {}
  virtual bool Evaluate(FightableCharacter& character, const ConditionArgs& args) const = 0;
  virtual BattleEventFlag OwnEvents() const { return BattleEventFlag::None; }

  const StatusEffectData* effectData() const { return statusEffect ? statusEffect->effectData : nullptr; }
  engine::Ref<StatusEffect> statusEffect;
};

// The conditions of a logic. One must hold, if there are any.
using LogicConditions = std::vector<engine::Ref<LogicConditionBase>>;
void InitConditions(const LogicConditions& conditions, FightableCharacter& character, StatusEffect& effect);
void UpdateConditions(const LogicConditions& conditions, FightableCharacter& character);
bool AnyHolds(const LogicConditions& conditions, FightableCharacter* self,
              const ConditionArgs& args = ConditionArgs::INVALID);

}  // namespace battle
