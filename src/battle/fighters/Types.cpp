/*
 * Makes the fighter types known to the engine's type registry. The short Describe functions give
 * the registry a base class for types that only have headers in ports/, and expose no fields or
 * methods of them. RegisterFighterTypes then adds the types in two steps, so that a template field
 * can refer to a base class that is already there.
 */
#include "battle/fighters/Types.h"

#include "battle/fighters/AIBehaviorManager.h"
#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/CharacterCommonStates.h"
#include "battle/fighters/CloakGrass.h"
#include "battle/fighters/EyeSight.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/MoveAgentAI.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/SceneParts.h"
#include "battle/fighters/Scroll.h"
#include "battle/fighters/VTMoveAgentAI.h"
#include "battle/fighters/Weapon.h"
#include "battle/fighters/ports/BotBrain.h"
#include "battle/fighters/ports/CharacterView.h"
#include "battle/fighters/ports/DamageReceiver.h"
#include "battle/fighters/ports/ModelAssembly.h"
#include "battle/fighters/ports/Pickup.h"
#include "navigation/MoveLine.h"
#include "navigation/RecastGraphLoader.h"

namespace battle {

void BotBrain::Describe(engine::TypeBuilder<BotBrain>& type) {
  type.Base<Component>();
}

void CharacterShadow::Describe(engine::TypeBuilder<CharacterShadow>& type) {
  type.Base<Component>();
}

void FaceAnimation::Describe(engine::TypeBuilder<FaceAnimation>& type) {
  type.Base<Component>();
}

void HeadEffects::Describe(engine::TypeBuilder<HeadEffects>& type) {
  type.Base<Component>();
}

void HeadInfo::Describe(engine::TypeBuilder<HeadInfo>& type) {
  type.Base<Component>();
}

void DamageReceiver::Describe(engine::TypeBuilder<DamageReceiver>& type) {
  type.Base<Component>();
}

void ModelAssembly::Describe(engine::TypeBuilder<ModelAssembly>& type) {
  type.Base<Component>();
}

// The base is GameplayObject here, not Component as for the types above.
void Pickup::Describe(engine::TypeBuilder<Pickup>& type) {
  type.Base<GameplayObject>();
}

// Keep the order of the two calls: the first list holds what fields described by the second may
// refer to. A new type that serves as such a base belongs in the first.
void RegisterFighterTypes() {
  using engine::Registry;
  // Base classes that fields of templates may refer to.
  engine::AddTypes<DamageReceiver, StatusHolder, CharacterEffect, ModelAssembly, BotBrain, CharacterShadow,
                   FaceAnimation, HeadEffects, HeadInfo>();

  // SCharacterController isn't in this list because VTCharacterMoveAgent::Describe adds it.
  engine::AddTypes<VTCharacterMoveAgent, VTMoveAgentAI, CharacterMoveAgent, MoveAgentAI, RichAIEx,
                   navigation::MoveLine, navigation::RecastGraphLoader, AIBehaviorManager, CharacterBaseState,
                   CharacterCommonStates, FightableCharacter, Player, Weapon, Scroll, CloakGrass,
                   ActivitionHandler, ExtraInfo, EyeSight, FactionManager, HPChangeArgs, HPChangeEffect,
                   HPChangeValueType, OpenDialogueEventArgs>();
}

}  // namespace battle
