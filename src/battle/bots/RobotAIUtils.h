// What bots look for in the arena.
#pragma once

#include "battle/bots/RobotAI.h"
#include "battle/data/EquipData.h"
#include "battle/data/FoodData.h"

namespace battle::RobotAIUtils {

// Unclaimed; null without one. The later of two at one distance.
Pickup* FindFood(const Player* player, EFoodType type, std::optional<LFloat> radius, CharacterFindMode mode);
Pickup* FindWeapon(const Player* player, EWeaponType type, std::optional<LFloat> radius,
                   CharacterFindMode mode);
// The nearest stealth grass in which neither the player nor its opponent stands, and which it didn't leave
// last.
VTTransform* FindGrass(const Player* player);

}  // namespace battle::RobotAIUtils
