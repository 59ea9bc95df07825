#include "authoring/TwinCheck.h"

#include <algorithm>
#include <set>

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
  for (const Part* const part : parts) {
    const std::string& name = getName(*part);
    if (!name.empty() && !names.insert(name).second)
      content.Warn(*part, engine::Format("there is an earlier {0} \"{1}\", and {2}", kind, name, consequence),
                   "name");
  }
}

// All effects of the templates, of which a fighter gets a copy.
std::vector<const battle::StatusEffect*> ListEffects(
    std::initializer_list<const StatusEffects::Templates*> groups) {
  std::vector<const battle::StatusEffect*> effects;
  for (const StatusEffects::Templates* const group : groups) {
    for (const auto& provider : *group) {
      const auto* const manager = provider ? provider->GetComponent<battle::StatusEffectManager>() : nullptr;
      if (!manager) continue;
      for (const auto& effect : manager->statusEffects) {
        if (effect && std::ranges::count(effects, effect.Get()) == 0) effects.push_back(effect.Get());
      }
    }
  }
  return effects;
}

}  // namespace

void CheckTwins(const engine::SceneObject& root, packer::Content& content) {
  const auto nameOf = [](const auto& part) -> const std::string& { return part.name; };
  for (const auto* const machine : root.GetComponentsInChildren<battle::AIBehaviors>(true))
    WarnOfTwins(battle::GetCharacterStates(machine->GetSceneObject()), nameOf, "state",
                "only that one is found by its name", content);
  for (const auto* const all : root.GetComponentsInChildren<StatusEffects>(true)) {
    const auto check = [&](std::initializer_list<const StatusEffects::Templates*> groups) {
      WarnOfTwins(ListEffects(groups), nameOf, "status effect", "fighters get only that one", content);
    };
    check({&all->commonEffectPrefabs, &all->playerEffectPrefabs});
    check({&all->commonEffectPrefabs, &all->puppetEffectPrefabs, &all->stagerandomEffectPrefabs});
  }
}

void CheckPointTwins(const engine::SceneObject& configuration, packer::Content& content) {
  WarnOfTwins(
      configuration.GetComponentsInChildren<battle::RoomCommandHandler>(true),
      [](const auto& point) -> const std::string& { return point.GetSceneObject().GetName(); },
      "RoomCommandHandler", "the server's answers reach only that one", content);
}

}  // namespace authoring
