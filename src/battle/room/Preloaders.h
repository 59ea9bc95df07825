// Loads what a battle may need and fills the pools before it starts, as nothing may be loaded during the
// match. A failed entry is logged and counts as done; each function calls back once.
#pragma once

#include <functional>
#include <set>

#include "battle/data/TableRow.h"
#include "engine/SceneObject.h"

namespace battle::Preloaders {

struct PreloadMonsterInfo {
  int32_t monsterID = 0;
  int32_t count = 0;
  void From(const TableRow& row);
};
struct PreloadFoodInfo {
  int32_t foodID = 0;
  int32_t count = 0;
  void From(const TableRow& row);
};

using Completed = std::function<void()>;
using FXNames = std::set<std::string>;

void LoadRobotAI(const Completed& completed);
void LoadMonsters(const std::vector<PreloadMonsterInfo>& infos, const Completed& completed);
void LoadFoods(const std::vector<PreloadFoodInfo>& infos, const Completed& completed);
void LoadCreatures(const std::vector<std::pair<std::string, int32_t>>& counts, const std::string& robotAIRes,
                   const Completed& completed);
// Load weapons and scrolls, and add the effects of their attacks to `fxNames`.
void LoadWeapons(std::shared_ptr<FXNames> fxNames, const Completed& completed);
void LoadScrolls(std::shared_ptr<FXNames> fxNames, const Completed& completed);
void LoadRewards(const Completed& completed);
void LoadFXs(const FXNames& names, const Completed& completed);

}  // namespace battle::Preloaders
