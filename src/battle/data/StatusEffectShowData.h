// How a status effect is shown, at all its levels.
#pragma once

#include "battle/data/TableRow.h"

namespace battle {

struct StatusEffectShowData {
  // Which hits show the status effect.
  struct DamageStatus {
    static constexpr int32_t None = 0;  // no condition: the status effect is shown for all hits
    static constexpr int32_t Crit = 1;
    static constexpr int32_t Back = 2;
  };
  std::string name;
  std::string showName;
  std::string icon;
  std::string headFX;
  std::string buffTagIcon;
  int32_t hudFontSize = 0;
  bool visOnBattleCharInfo = false;
  bool visOnHeadInfo = false;
  bool visOnHud = false;
  bool visOnBuffTag = false;
  int32_t damageStatus = DamageStatus::None;
  // Symbols of the interface's font.
  std::string hudName;
  std::string hudIcon;
  std::string hudIconName;

  void From(const TableRow& row);
};

}  // namespace battle
