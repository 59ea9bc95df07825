// Switches for testers, for rendering and game logic, and a list of all objects.
#pragma once

#include "engine/TypeBuilder.h"

namespace script_bridge {

class CheatHelper {
 public:
  static void Describe(engine::TypeBuilder<CheatHelper>& type);
  static inline bool enableSkillShow = true;  // used by scripts only

  static void EnableRealtimeShadow(bool enabled);
  // Enables or disables all living players.
  static void EnablePlayers(bool enabled);
  static void EnableNewBloom(bool enabled);
  // Reduces logging to errors, as it takes time.
  static void EnablePerformanceDebug(bool enabled);
  // Writes the names of all objects to "logs.txt" in the folder for persistent data. Throws if that fails.
  static void DumpGameObjects();
};

}  // namespace script_bridge
