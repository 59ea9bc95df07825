/*
 * Keeps two separate tables of animation states. The named groups belong to the component and are
 * read from a JSON asset when it's created. The maps between state names and numbers are static,
 * so they work without an instance; they are filled from configuration files or one name at a
 * time, and both are written together.
 */
#include "battle/combat/states/CharacterStatesManager.h"

#include "VTPackSystem/ConfigLoader.h"
#include "core/JsonUtil.h"
#include "engine/World.h"
#include "engine/base/Log.h"

namespace battle {

void StateItem::Describe(engine::TypeBuilder<StateItem>& type) {
  type.Fields<&StateItem::stateName>();
}

void StateGroupItem::Describe(engine::TypeBuilder<StateGroupItem>& type) {
  engine::Registry::Add<StateItem>();
  type.Fields<&StateGroupItem::stateGroupName, &StateGroupItem::stateItems>();
}

void StateGroups::Describe(engine::TypeBuilder<StateGroups>& type) {
  engine::Registry::Add<StateGroupItem>();
  type.Fields<&StateGroups::stateGroupItems>();
}

void Transition::Describe(engine::TypeBuilder<Transition>& type) {
  using Self = Transition;
  type.Fields<&Self::prevStateGroup, &Self::curStateGroup, &Self::transitionTime>();
}

void Transitions::Describe(engine::TypeBuilder<Transitions>& type) {
  engine::Registry::Add<Transition>();
  type.Fields<&Transitions::transitions>();
}

void CharacterStatesManager::Describe(engine::TypeBuilder<CharacterStatesManager>& type) {
  engine::Registry::Add<StateGroups>();
  type.Base<Component>();
  type.InertFields<&CharacterStatesManager::stateGroupJsonData>();
}

void CharacterStatesManager::OnCreated() {
  engine::Service<engine::World>().KeepAcrossScenes(GetTransform().GetRoot().GetSceneObject());
  Instance = this;
  // Without the asset there are no groups, and IsStateInStateGroup answers false to everything.
  if (!stateGroupJsonData) return;
  const auto groups = Lockstep::Util::JsonUtil::ToObject<StateGroups>(stateGroupJsonData->GetText());
  for (const StateGroupItem& group : groups.stateGroupItems) {
    auto& names = stateGroups_[group.stateGroupName];
    // A group listed twice keeps only the states of its last entry.
    names.clear();
    for (const StateItem& state : group.stateItems) names.push_back(state.stateName);
  }
}

bool CharacterStatesManager::IsStateInStateGroup(std::string_view stateName,
                                                 std::string_view stateGroupName) const {
  const auto group = stateGroups_.find(stateGroupName);
  // An unknown group gives false, like a group that lacks the state.
  return group != stateGroups_.end() && std::ranges::find(group->second, stateName) != group->second.end();
}

void CharacterStatesManager::LoadStatesSetConfig(std::string_view configName,
                                                 const std::function<void()>& loaded) {
  try {
    const engine::Json config =
        VTPackSystem::ConfigLoader::Instance->LoadJsonFile(configName, engine::JsonKind::Object);
    if (!config.IsNull()) {
      for (const engine::Json& state : config["states"].Elements()) {
        const std::string name = state["stateName"].ToText();
        const auto index = static_cast<int32_t>(state["stateIndex"].ToInt64());
        // The first number given to a name wins: if a state has 3, a later entry that gives it 7
        // changes neither map.
        if (stateName2IndexMap.emplace(name, index).second) index2StateNameMap[index] = name;
      }
    }
  } catch (const std::exception& error) {
    // Entries are stored as they are read, so those before the error stay in the maps.
    engine::Log::Error("States of [{0}]: {1}", configName, error.what());
  }
  if (loaded) loaded();
}

void CharacterStatesManager::AddStateIndexMap(const std::string& stateName) {
  // A new name is numbered by the size of the map: the first in an empty map gets 1, the next
  // after four names gets 5. For a known name `emplace` does nothing and its number stays.
  const auto index = static_cast<int32_t>(stateName2IndexMap.size()) + 1;
  if (stateName2IndexMap.emplace(stateName, index).second) index2StateNameMap[index] = stateName;
}

int32_t CharacterStatesManager::GetStateIndexByName(const std::string& stateName) {
  // Uses `find` because `operator[]` would add the unknown name with number 0, and so also shift
  // the numbers that AddStateIndexMap derives from the size.
  const auto found = stateName2IndexMap.find(stateName);
  if (found != stateName2IndexMap.end()) return found->second;
  engine::Log::Warning("[Network] invalid state name: {0}, db size:{1}", stateName,
                       stateName2IndexMap.size());
  return -1;
}

std::string CharacterStatesManager::GetStateNameByIndex(int32_t index) {
  const auto found = index2StateNameMap.find(index);
  if (found != index2StateNameMap.end()) return found->second;
  engine::Log::Warning("[Network] invalid state index: {0}, db size:{1}", index, index2StateNameMap.size());
  return {};
}

}  // namespace battle
