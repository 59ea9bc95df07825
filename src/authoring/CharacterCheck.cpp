#include "authoring/CharacterCheck.h"

#include <algorithm>

#include "battle/actors/loaders/PlayerAnimationLoader.h"
#include "battle/combat/Damage.h"
#include "battle/combat/states/LifeStates.h"
#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/SCharacterController.h"
#include "battle/fighters/VTCharacterMoveAgent.h"
#include "core/SceneOperations.h"
#include "engine/base/Names.h"
#include "engine/stage/animation/LayeredAnimation.h"
#include "lockstep/states/AIAnimationState.h"
#include "lockstep/states/AIBehaviors.h"
#include "lockstep/states/LegacyAnimationCallback.h"

namespace authoring {

std::string NameComponents(const engine::Type& base) {
  std::string names;
  for (const engine::Type* const type : engine::Registry::All()) {
    if (type->Is(base) && type->Is(engine::TypeOf<engine::Component>()))
      names += engine::Format("{0}\"{1}\"", names.empty() ? "" : " or ", type->GetName());
  }
  return names;
}

namespace {

using battle::AIBehaviors;
using battle::Character;
using engine::Format;
using engine::TypeOf;

// Says which components of its object make it move, choose its states and lose health.
void CheckParts(const Character& character, const packer::Tell& tell) {
  const engine::Type* const parts[] = {
      &TypeOf<Lockstep::Collision::VTTransform>(),
      &TypeOf<Lockstep::Collision::VTColliderProxy>(),
      &TypeOf<battle::SCharacterController>(),
      &TypeOf<battle::VTCharacterMoveAgent>(),
      &TypeOf<AIBehaviors>(),
      &TypeOf<battle::Damage>(),
  };
  for (const engine::Type* const part : parts) {
    if (character.GetSceneObject().GetComponent(*part)) continue;
    tell(character, Format("a character takes beside it a component {0}", NameComponents(*part)));
  }
}

void CheckStates(const Character& character, const packer::Tell& tell) {
  const auto* const machine = character.GetComponent<AIBehaviors>();
  const auto* const damage = character.GetComponent<battle::Damage>();
  if (!machine || !damage) return;
  std::vector<std::string> names;
  for (const auto& state : machine->states) {
    if (state) names.push_back(state->name);
  }
  if (std::ranges::count(names, damage->defaultDeadStateName) == 0)
    tell(*machine, Format("its states lack \"{0}\", into which the dead go{1}", damage->defaultDeadStateName,
                          engine::TellNames(damage->defaultDeadStateName, names)));
  engine::SceneObject& root = character.GetSceneObject();
  const auto deaths = root.GetComponentsInChildren<battle::DeadStateEx>(true);
  if (!deaths.empty() && !CommonExtern::FindChild(&root, battle::DeadStateEx::kRootBone))
    tell(*deaths.front(),
         Format("below \"{0}\" there is no object \"{1}\", the root of the bones, on which the dead fall",
                root.GetName(), battle::DeadStateEx::kRootBone));
}

// The clips that its states play. Those of a career are loaded by name.
void CheckAnimations(const Character& character, const packer::Tell& tell) {
  const engine::SceneObject& root = character.GetSceneObject();
  const auto all = root.GetComponentsInChildren<engine::LayeredAnimation>(true);
  const auto* const listener = root.GetComponent<battle::LegacyAnimationCallback>();
  if (all.empty() && listener) tell(*listener, "there is no LayeredAnimation beside it that it could hear");
  if (all.size() != 1 || root.GetComponent<battle::PlayerAnimationLoader>()) return;
  std::vector<std::string> clips;
  for (const auto& layer : all.front()->m_Layers) {
    if (!layer.animControllers.empty()) return;
    for (const auto& state : layer.states) clips.push_back(state.name);
  }
  for (const auto* const played : root.GetComponentsInChildren<battle::AIAnimationState>(true)) {
    if (std::ranges::count(clips, played->name) == 0)
      tell(*played, Format("LayeredAnimation has no state \"{0}\" to play{1}", played->name,
                           engine::TellNames(played->name, clips)));
  }
}

}  // namespace

void CheckCharacter(const Character& character, const packer::Tell& tell) {
  CheckParts(character, tell);
  CheckStates(character, tell);
  CheckAnimations(character, tell);
}

void CheckEffects(packer::Content& content) {
  const std::vector<std::string> effects = content.GetResources(VTPackSystem::ResourceType::Effect);
  content.ForEachObject([&](const engine::SceneObject& root) {
    for (const auto* const state : root.GetComponentsInChildren<battle::CharacterBaseState>(true)) {
      Character::FXNames names;
      state->CollectPreloadFXs(names);
      for (const std::string& name : names) {
        const auto isIt = [&](const std::string& effect) { return packer::LeadsTo(name, effect); };
        if (!name.empty() && std::ranges::none_of(effects, isIt))
          content.Complain(*state, Format("there is no template \"{0}\" of the type \"Effect\"{1}", name,
                                          engine::TellNames(name, effects)));
      }
    }
  });
}

}  // namespace authoring
