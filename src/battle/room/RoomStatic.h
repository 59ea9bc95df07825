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

  static StatusData status();
  static engine::SceneObject* FindSceneObject(const std::string& name, bool activeOnly, bool logOnMiss);

 private:
  using Action = engine::Delegate<void()>;
  using Table = engine::ScriptTable;
  static void DescribeRegistry(engine::TypeBuilder<RoomStatic>& type);
  static void DescribeMatch(engine::TypeBuilder<RoomStatic>& type);
  static void DescribePlayers(engine::TypeBuilder<RoomStatic>& type);
};

}  // namespace battle
