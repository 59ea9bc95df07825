/*
 * Collects groups of parts within which the game searches by name, and passes each group to
 * WarnOfTwins with a function that gets the name and a text that tells the consequence. Each state
 * machine, each StatusEffects and each battle configuration is a group of its own, so equal names
 * in different groups cause no warning.
 */
#include "authoring/TwinCheck.h"

#include <set>

#include "battle/actors/loaders/ExternalAILoader.h"
#include "battle/effects/StatusEffects.h"
#include "battle/fighters/CharacterBaseState.h"
#include "battle/stage/RoomCommandHandler.h"

namespace authoring {
namespace {

using battle::StatusEffects;

// Warns of each part that has the name of an earlier one. Parts without a name are never searched by it.
template <class Part, class GetName>
void WarnOfTwins(const std::vector<Part*>& parts, const GetName& getName, std::string_view kind,
                 std::string_view consequence, packer::Content& content) {
  std::set<std::string> names;
  // The first part with a name is accepted and each later one is reported, so three equal names
  // give two warnings.
  for (const Part* const part : parts) {
    const std::string& name = getName(*part);
    if (!name.empty() && !names.insert(name).second)
      content.Warn(*part, engine::Format("there is an earlier {0} \"{1}\", and {2}", kind, name, consequence),
                   "name");
  }
}

// All effects of the templates. Players get copies of all, and other fighters of all but
// `playerEffectPrefabs`.
std::vector<const battle::StatusEffect*> ListEffects(const StatusEffects& all) {
  // The order of the groups decides which of two equal effects counts as the earlier one: common
  // effects come before those for players, puppets and random stages.
  std::vector<const battle::StatusEffect*> effects;
  for (const StatusEffects::Templates* const group :
       {&all.commonEffectPrefabs, &all.playerEffectPrefabs, &all.puppetEffectPrefabs,
        &all.stagerandomEffectPrefabs}) {
    for (const auto& provider : *group) {
      // Empty providers, and templates without a manager, contribute nothing.
      const auto* const manager = provider ? provider->GetComponent<battle::StatusEffectManager>() : nullptr;
      if (!manager) continue;
      for (const auto& effect : manager->statusEffects) {
        if (effect) effects.push_back(effect.Get());
      }
    }
  }
  return effects;
}

// The templates of which players get one state, drawn at random. Such states may have the same name.
std::set<const engine::SceneObject*> ListDrawnTemplates(const packer::Content& content) {
  std::set<const engine::SceneObject*> drawn;
  content.ForEachObject([&](const engine::SceneObject& root) {
    for (const auto* const loader : root.GetComponentsInChildren<battle::ExternalAILoader>(true)) {
      // An empty provider adds a null pointer, which does no harm, as the set is only asked about
      // existing objects.
      for (const auto& provider : loader->cooperatedAIRandomStateProviders) drawn.insert(provider.Get());
    }
  });
  return drawn;
}

}  // namespace

void CheckTwins(packer::Content& content) {
  // The return type is spelled out because the lambda would otherwise return a copy of the name.
  const auto nameOf = [](const auto& part) -> const std::string& { return part.name; };
  // Collected from all content before any state is checked, as a loader may refer to a template
  // under a different root.
  const std::set<const engine::SceneObject*> drawn = ListDrawnTemplates(content);
  content.ForEachObject([&](const engine::SceneObject& root) {
    for (const auto* const machine : root.GetComponentsInChildren<battle::AIBehaviors>(true)) {
      if (!drawn.contains(&machine->GetSceneObject()))
        WarnOfTwins(battle::GetCharacterStates(machine->GetSceneObject()), nameOf, "state",
                    "only that one is found by its name", content);
    }
    for (const auto* const all : root.GetComponentsInChildren<StatusEffects>(true))
      WarnOfTwins(ListEffects(*all), nameOf, "status effect", "players get only that one", content);
  });
}

void CheckPointTwins(const engine::SceneObject& configuration, packer::Content& content) {
  // These points are compared by the names of their scene objects, across the whole configuration.
  WarnOfTwins(
      configuration.GetComponentsInChildren<battle::RoomCommandHandler>(true),
      [](const auto& point) -> const std::string& { return point.GetSceneObject().GetName(); },
      "RoomCommandHandler", "the server's answers reach only that one", content);
}

}  // namespace authoring
