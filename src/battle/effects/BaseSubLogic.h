// A part of a status effect that does some of its work. Each character has its own copy.
#pragma once

#include "battle/effects/StatusEffect.h"
#include "battle/fighters/FightableCharacter.h"
#include "engine/LifeRef.h"

namespace battle {

class BaseSubLogic : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<BaseSubLogic>& type);

  // Its end counts for effects that wait for their logics.
  virtual bool doneable() const { return false; }
  virtual bool Setup(engine::SceneObject& carrier, StatusEffect& effect);
  virtual void OnStart() = 0;
  virtual void OnFinish() = 0;
  // False once its work is done.
  virtual bool OnUpdate() { return true; }
  virtual bool IsAvailable() const { return true; }
  virtual void OnAccumulate(const StatusEffectData* /*data*/) {}
  virtual void OnAccumulationDecrease(const StatusEffectData* /*data*/) {}
  // Forgets what tables have set, for the carrier's next life.
  virtual void Renew() {}

 protected:
  BaseSubLogic() = default;
  // Of the level in use; may be none.
  const StatusEffectData* effectData() const { return statusEffect->effectData; }

  engine::Ref<engine::SceneObject> owner;
  engine::Ref<AIBehaviors> fsm;
  engine::Ref<StatusEffect> statusEffect;
};

// One that acts on a living fighter.
class CharacterBaseLogic : public BaseSubLogic {
 public:
  static void Describe(engine::TypeBuilder<CharacterBaseLogic>& type);
  bool Setup(engine::SceneObject& carrier, StatusEffect& effect) override;
  bool IsAvailable() const override { return character && !character->isDead; }

 protected:
  CharacterBaseLogic() = default;
  engine::Ref<FightableCharacter> character;
  engine::LifeRef<FightableCharacter> maker;  // may be none
};

}  // namespace battle
