// The current room's interface for scripts. Without a room, queries return an empty value and commands do
// nothing, but callbacks still run.
#pragma once

#include "battle/room/Room.h"

namespace battle {

class RoomStatic {
 public:
  static void Describe(engine::TypeBuilder<RoomStatic>& type);

  // Set by scripts. Decide how the bars over heads show a character's side.
  static inline bool isTeamModeStage = false;
  static inline int32_t selfTeamFaction = 0;

  static std::shared_ptr<StatusData> status();
  // Appends the objects found to `objects`.
  static void FindSceneObjects(const std::vector<std::string>& objectNames, const engine::FilledList& objects,
                               bool activeOnly);
  // `comparison` returns less than 0 if its first food goes first.
  static void SortFoods(const engine::Delegate<int32_t(Food*, Food*)>& comparison);
  static engine::SceneObject* FindSceneObject(const std::string& name, bool activeOnly, bool logOnMiss);

 private:
  using Action = engine::Delegate<void()>;
  using Table = engine::ScriptTable;
  // Runs `call` for a script function that changes a running match, and warns outside a tick.
  template <class Call>
  static void Change(const char* member, Call&& call);
  static void DescribeRegistry(engine::TypeBuilder<RoomStatic>& type);
  static void DescribeMatch(engine::TypeBuilder<RoomStatic>& type);
  static void DescribePlayers(engine::TypeBuilder<RoomStatic>& type);
};

}  // namespace battle
