/*
 * Starts the effects and sounds of a loot state in Init and stops the same ones in StateEnded, so
 * an override of either must call the base.
 */
#include "battle/stage/loot/LootState.h"

#include "lockstep/objects/ResourceOwner.h"
#include "lockstep/states/AIBehaviors.h"
#include "lockstep/states/StateComponent.h"

namespace battle {

void LootState::Describe(engine::TypeBuilder<LootState>& type) {
  type.Base<GameObjectBaseState>().Fields<&LootState::stateFXs, &LootState::audioInfos>();
}

void LootState::Init(AIBehaviors& fsm, const InitParam* param) {
  GameObjectBaseState::Init(fsm, param);
  auto* const owner = fsm.GetComponent<ResourceOwner>();
  // Clearing comes before PlayFX, or it would also remove the effects that this state starts.
  if (owner && clearOtherFXs()) owner->ClearFXs();
  StateComponent::PlayFX(fsm.GetSceneObject(), stateFXs);
  StateComponent::PlayAudio(fsm.GetSceneObject(), audioInfos);
}

void LootState::StateEnded(AIBehaviors& fsm) {
  StateComponent::StopFX(stateFXs);
  StateComponent::StopAudio(audioInfos);
  GameObjectBaseState::StateEnded(fsm);
}

}  // namespace battle
