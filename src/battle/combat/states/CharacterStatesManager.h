// Sorts animation states into named groups, and gives each state a number. How one state fades into another
// depends on their groups.
#pragma once

#include <functional>
#include <map>

#include "engine/Component.h"
#include "engine/TextAsset.h"

namespace battle {

// Records of two JSON files: groups of animation states, and fades between groups. Keys are the field names.
struct StateItem {
  static void Describe(engine::TypeBuilder<StateItem>& type);
  std::string stateName;
};
struct StateGroupItem {
  static void Describe(engine::TypeBuilder<StateGroupItem>& type);
  std::string stateGroupName;
  std::vector<StateItem> stateItems;
};
struct StateGroups {
  static void Describe(engine::TypeBuilder<StateGroups>& type);
  std::vector<StateGroupItem> stateGroupItems;
};
// The fade from a state of one group to one of another.
struct Transition {
  static void Describe(engine::TypeBuilder<Transition>& type);
  std::string prevStateGroup;
  std::string curStateGroup;
  double transitionTime = 0;  // seconds
};
struct Transitions {
  static void Describe(engine::TypeBuilder<Transitions>& type);
  std::vector<Transition> transitions;
};

class CharacterStatesManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CharacterStatesManager>& type);
  static inline engine::Ref<CharacterStatesManager> Instance;

  engine::Ref<engine::TextAsset> stateGroupJsonData;

  bool IsStateInStateGroup(std::string_view stateName, std::string_view stateGroupName) const;

  // Adds the states' numbers from a configuration file. Calls `loaded` even if the file can't be read.
  static void LoadStatesSetConfig(std::string_view configName, const std::function<void()>& loaded);
  static void AddStateIndexMap(const std::string& stateName);
  // For an unknown state these two functions log a warning and return -1 or an empty name.
  static int32_t GetStateIndexByName(const std::string& stateName);
  static std::string GetStateNameByIndex(int32_t index);

  void OnCreated() override;

 private:
  std::map<std::string, std::vector<std::string>, std::less<>> stateGroups_;
  // Shared by the whole process.
  static inline std::map<std::string, int32_t> stateName2IndexMap;
  static inline std::map<int32_t, std::string> index2StateNameMap;
};

}  // namespace battle
