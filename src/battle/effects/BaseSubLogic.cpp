/*
 * Connects a logic with its status effect and the object that carries it. Setup has to run before
 * the other methods use these references.
 */
#include "battle/effects/BaseSubLogic.h"

namespace battle {

void BaseSubLogic::Describe(engine::TypeBuilder<BaseSubLogic>& type) {
  type.In("StatusEffectNameSpace").Base<Component>();
}

void CharacterBaseLogic::Describe(engine::TypeBuilder<CharacterBaseLogic>& type) {
  type.In("StatusEffectNameSpace").Base<BaseSubLogic>();
}

bool BaseSubLogic::Setup(engine::SceneObject& carrier, StatusEffect& effect) {
  owner = &carrier;
  fsm = carrier.GetComponent<AIBehaviors>();
  statusEffect = &effect;
  return true;
}

// Returns false without a living fighter, though the references are already set by then. An effect
// without a maker is accepted.
bool CharacterBaseLogic::Setup(engine::SceneObject& carrier, StatusEffect& effect) {
  BaseSubLogic::Setup(carrier, effect);
  character = carrier.GetComponent<FightableCharacter>();
  maker = effect.maker ? effect.maker->GetComponent<FightableCharacter>() : nullptr;
  return character && !character->isDead;
}

}  // namespace battle
