// Base of the logics that do the work of a status effect. Each character has its own copies.
#pragma once

#include "battle/effects/StatusEffect.h"
#include "battle/fighters/FightableCharacter.h"
#include "engine/LifeRef.h"

namespace battle {

class BaseSubLogic : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<BaseSubLogic>& type);

  // Whether this logic's work comes to an end. An effect with `Lifecycle::AllLogicDone` lasts until all such
  // logics have finished.
  virtual bool doneable() const { return false; }
  virtual bool Setup(engine::SceneObject& carrier, StatusEffect& effect);
  virtual void OnStart() = 0;
  virtual void OnFinish() = 0;
  // False once the logic's work is done.
  virtual bool OnUpdate() { return true; }
  virtual bool IsAvailable() const { return true; }
  virtual void OnAccumulate(const StatusEffectData* /*data*/) {}
  virtual void OnAccumulationDecrease(const StatusEffectData* /*data*/) {}

 protected:
  BaseSubLogic() = default;
  // The data of the effect's current level; may be null.
  const StatusEffectData* effectData() const { return statusEffect->effectData; }

  engine::Ref<engine::SceneObject> owner;
  engine::Ref<AIBehaviors> fsm;
  engine::Ref<StatusEffect> statusEffect;
};

// Base of logics that act on a living fighter.
class CharacterBaseLogic : public BaseSubLogic {
 public:
  static void Describe(engine::TypeBuilder<CharacterBaseLogic>& type);
  bool Setup(engine::SceneObject& carrier, StatusEffect& effect) override;
  bool IsAvailable() const override { return character && !character->isDead; }

 protected:
  CharacterBaseLogic() = default;
  // A logic of this class in another running effect of the fighter; null for none.
  template <class Logic>
  Logic* FindOther() const {
    for (Logic* const one : character->GetSceneObject().GetComponentsInChildren<Logic>(true)) {
      const bool isRunning =
          one->character == character && one->statusEffect->isRunning && !one->statusEffect->isFinishing;
      if (isRunning && one != this) return one;
    }
    return nullptr;
  }
  engine::Ref<FightableCharacter> character;
  engine::LifeRef<FightableCharacter> maker;  // who gave the effect; may be null
};

}  // namespace battle
