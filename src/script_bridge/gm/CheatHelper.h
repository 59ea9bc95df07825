// Switches for testers, which change what is drawn and simulated. Can also list all objects.
#pragma once

#include "engine/TypeBuilder.h"

namespace script_bridge {

class CheatHelper {
 public:
  static void Describe(engine::TypeBuilder<CheatHelper>& type);
  static inline bool enableSkillShow = true;  // only scripts use it

  static void EnableRealtimeShadow(bool enabled);
  // Activates or deactivates the objects of all living players. Refused online and while a battle loads.
  static void EnablePlayers(bool enabled);
  static void EnableNewBloom(bool enabled);
  // Lets the program log only errors, as logging takes time. For performance measurements.
  static void EnablePerformanceDebug(bool enabled);
  // Writes the names of all objects to the file "logs.txt", in the folder where the game stores its data.
  // Throws if the file can't be written.
  static void DumpGameObjects();
};

}  // namespace script_bridge
