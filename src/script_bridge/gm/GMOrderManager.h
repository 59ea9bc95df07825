// Orders from the console of game masters, the operators' staff. While other players take part, orders that
// change the battle are refused.
#pragma once

#include "engine/TypeBuilder.h"

namespace script_bridge {

class GMOrderManager {
 public:
  static void Describe(engine::TypeBuilder<GMOrderManager>& type);

  static void ToggleSelfPlayerAI();
  static void ShowSelfPlayer(bool show);
  // Creates a monster near this device's player.
  static void SpawnMonster(int32_t monsterID, int32_t level, int32_t networkID);
  static void EnableFX(bool enabled);
  static void EnableUICamera(bool enabled);
};

}  // namespace script_bridge
