// The current room as scripts reach it. Without a room, questions have an empty answer and commands do
// nothing, but callbacks always come.
#pragma once

#include "battle/room/Room.h"

namespace battle {

class RoomStatic {
 public:
  static void Describe(engine::TypeBuilder<RoomStatic>& type);

  // By which heads show their side; scripts set both.
  static inline bool isTeamModeStage = false;
  static inline int32_t selfTeamFaction = 0;

  static std::shared_ptr<StatusData> status();
  // Appends those that are found to the list `objects`.
  static void FindSceneObjects(const std::vector<std::string>& objectNames,
                               const engine::ScriptTable& objects, bool activeOnly);
  // By `comparison` of two foods, which answers below 0 when the first one goes first.
  static void SortFoods(const engine::Delegate<int32_t(Food*, Food*)>& comparison);
  static engine::SceneObject* FindSceneObject(const std::string& name, bool activeOnly, bool logOnMiss);

 private:
  using Action = engine::Delegate<void()>;
  using Table = engine::ScriptTable;
  // A call that changes a running match.
  template <class Call>
  static void Change(const char* member, Call&& call);
  static void DescribeRegistry(engine::TypeBuilder<RoomStatic>& type);
  static void DescribeMatch(engine::TypeBuilder<RoomStatic>& type);
  static void DescribePlayers(engine::TypeBuilder<RoomStatic>& type);
};

}  // namespace battle
