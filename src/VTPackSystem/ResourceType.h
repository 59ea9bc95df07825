// Types of resources. Each type has its own bundle folder; names are unique across all types.
#pragma once

#include "engine/TypeBuilder.h"

namespace VTPackSystem {

enum class ResourceType : int32_t {
  UI = 0,         // panels
  Atlas = 1,      // sprites of the interface
  Character = 2,  // players, monsters, creatures, puppets
  Equipment = 3,  // weapons, weapon boxes, scrolls, stage effects
  WeaponAI = 4,
  Reward = 5,
  TreasureBox = 6,
  Scene = 7,
  Effect = 8,
  Lua = 9,
  Config = 10,
  Animation = 11,
  UITexture = 12,
  UIEquipment = 13,  // equipment models for the interface
  StoreyMap = 14,
  Common = 15,
  AudioBank = 16,
  RobotAI = 17,
  RidePlayerAI = 18,
};
constexpr int32_t kResourceTypes = 19;

}  // namespace VTPackSystem
