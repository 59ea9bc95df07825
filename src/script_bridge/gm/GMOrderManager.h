// Commands of the game masters' console. Those that change the battle are refused while other players take
// part.
#pragma once

#include "engine/TypeBuilder.h"

namespace script_bridge {

class GMOrderManager {
 public:
  static void Describe(engine::TypeBuilder<GMOrderManager>& type);

  static void ToggleSelfPlayerAI();
  static void ShowSelfPlayer(bool show);
  // Creates a monster near the local player.
  static void SpawnMonster(int32_t monsterID, int32_t level, int32_t networkID);
  static void EnableFX(bool enabled);
  static void EnableUICamera(bool enabled);
};

}  // namespace script_bridge
