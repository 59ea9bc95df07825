// A kind of food that lies in the arena.
#pragma once

#include "battle/data/TableRow.h"

namespace battle {

enum class EFoodType : int32_t { None, Food, KillFood, FoodBuff, FoodRune, Crown };

struct FoodData {
  int32_t foodID = 0;
  int32_t addEXP = 0;
  std::string prefab;
  EFoodType foodType = EFoodType::None;
  int32_t runeType = 0;
  LFloat foodPickRadius;               // 0 keeps the template's radius
  LFloat runeCDTime;                   // seconds that a player must stay near to take a `FoodRune`
  std::vector<std::string> effectIDs;  // status effects for the eater

  void From(const TableRow& row);
};

}  // namespace battle
