/*
 * Fills a player's record from a script table, at creation through From and later through
 * RefreshData alone. Both read by column name through a TableRow. Fields without a read here, such
 * as `careerID`, keep their values.
 */
#include "battle/data/PlayerData.h"

#include "core/UtilExTools.h"

namespace battle {

void PlayerData::From(const engine::ScriptTable& lt) {
  luaData = lt;
  // The ID comes first because RefreshData labels its row with it.
  TableRow(lt, "player").Read("playerID", playerID);
  RefreshData(lt);
}

void PlayerData::RefreshData(const engine::ScriptTable& lt) {
  // These flags have no column below, so each refresh turns them off.
  isLocalRobot = resourceCacheable = charInfoDisabled = disableLevelOfCharInfo = isNPC = false;

  const TableRow row(lt, "player", playerID);
  row.Read("name", name);
  row.Read("creatureID", creatureID);
  row.Read("creatureBranchType", creatureBranchType);
  row.Read("level", level);
  row.Read("faction", faction);
  row.Read("maxHP", maxHP);
  row.Read("maxSP", maxSP);
  row.Read("hpPerGridValue", hpPerGridValue);
  row.Read("recoverHPRatio", recoverHPRatio);
  row.Read("aiPreafab", aiPreafab);
  row.Read("attack", attack);
  row.Read("moveSpeed", moveSpeed);
  row.Read("slotIndex", slotIndex);
  row.Read("randomSlotIndex", randomSlotIndex);
  row.Read("scaleFactorForCameraDis", scaleFactorForCameraDis);
  row.ReadArray("skillIDs", skillIDs);
  // Starts at one again, so that an earlier table's scale can't linger.
  fxScale = engine::Vector3::One();
  row.ReadVector("fxScale", fxScale);
  row.Read("aiEnabled", aiEnabled);
  row.Read("isDevils", isDevils);
  row.Read("isRobot", isRobot);
  row.Read("disableNameOfCharInfo", disableNameOfCharInfo);
  // Scripts send `isMonster` only for monsters that look like players.
  row.Read("isMonster", isMonster);
  row.Read("strategyLevel", strategyLevel);
  if (row.Has("unlockWeaponEnhance"))
    row.Sub("unlockWeaponEnhance").Read("ammoRecoverySpeedBonus", ammoRecoverySpeedBonus);
}

}  // namespace battle
