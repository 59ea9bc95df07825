// Functions by which bots find pickups and grass.
#pragma once

#include "battle/bots/RobotAI.h"
#include "battle/data/EquipData.h"
#include "battle/data/FoodData.h"

namespace battle::RobotAIUtils {

// Return the nearest or farthest pickup that no bot has claimed, or null. Of two at the same distance the
// later one wins.
Pickup* FindFood(const Player* player, EFoodType type, std::optional<LFloat> radius, CharacterFindMode mode);
Pickup* FindWeapon(const Player* player, EWeaponType type, std::optional<LFloat> radius,
                   CharacterFindMode mode);
// The nearest stealth grass, except those of the player and its opponent and the one that the player left
// last.
VTTransform* FindGrass(const Player* player);

}  // namespace battle::RobotAIUtils
