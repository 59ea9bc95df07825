// Keys of the texts that stand over things of the arena.
#pragma once

namespace battle {

struct LocalizationID {
  static constexpr const char* UIBattlePVE_KillBonus = "UIBattlePVE_KillBonus";
  static constexpr const char* UIBattle_TreasureBoxTip_Locked = "UIBattle_TreasureBoxTip_Locked";
  static constexpr const char* UIBattle_TreasureBoxTip_Openable = "UIBattle_TreasureBoxTip_Openable";
  static constexpr const char* UIBattle_OrePointTip = "UIBattle_OrePointTip";
  static constexpr const char* UIBattle_FlagTip = "UIBattle_FlagTip";
};

}  // namespace battle
