// Switches for testers: what is drawn and what runs, and a list of all objects.
#pragma once

#include "engine/TypeBuilder.h"

namespace script_bridge {

class CheatHelper {
 public:
  static void Describe(engine::TypeBuilder<CheatHelper>& type);
  static inline bool enableSkillShow = true;  // for scripts alone

  static void EnableRealtimeShadow(bool enabled);
  // Those that are alive.
  static void EnablePlayers(bool enabled);
  static void EnableNewBloom(bool enabled);
  // Logs errors only, as logging costs time.
  static void EnablePerformanceDebug(bool enabled);
  // Into "logs.txt" beside the downloaded content. A failed write throws.
  static void DumpGameObjects();
};

}  // namespace script_bridge
