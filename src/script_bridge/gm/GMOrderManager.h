// What the game masters' console does to the running scene. Commands that change the battle are refused
// while others take part in it.
#pragma once

#include "engine/TypeBuilder.h"

namespace script_bridge {

class GMOrderManager {
 public:
  static void Describe(engine::TypeBuilder<GMOrderManager>& type);

  static void ToggleSelfPlayerAI();
  static void ShowSelfPlayer(bool show);
  // Near this device's player.
  static void SpawnMonster(int32_t monsterID, int32_t level, int32_t networkID);
  static void EnableFX(bool enabled);
  static void EnableUICamera(bool enabled);
};

}  // namespace script_bridge
