/*
 * Passes the stage's values between scripts and the struct. `ForEachValue` holds the one list of
 * names and members, and both `Describe` and `Initalize` go through it, so a value added there is
 * exposed and loaded alike. Members are copies: changing one later doesn't change the table that
 * `raw` returns.
 */
#include "battle/room/StatusData.h"

#include "core/UtilExTools.h"

namespace battle {

namespace {

// Calls `visit(name, member)` for each value that scripts set.
template <class Visit>
void ForEachValue(Visit&& visit) {
  using Self = StatusData;
  visit("stageID", &Self::stageID);
  visit("modeType", &Self::modeType);
  visit("stageLevel", &Self::stageLevel);
  visit("stageLevelAddition", &Self::stageLevelAddition);
  visit("isCompleted", &Self::isCompleted);
  visit("isFullMapBattle", &Self::isFullMapBattle);
  visit("isFullMapActive", &Self::isFullMapActive);
  visit("isMinimapEnabled", &Self::isMinimapEnabled);
  visit("autoSwitchCameraToPlayer", &Self::autoSwitchCameraToPlayer);
  visit("autoSwitchCameraToMonster", &Self::autoSwitchCameraToMonster);
  visit("enablePlayerIntro", &Self::enablePlayerIntro);
  visit("freePicking", &Self::freePicking);
  visit("mapIndicatorEnabled", &Self::mapIndicatorEnabled);
  visit("lookAtTargetOnRunning", &Self::lookAtTargetOnRunning);
  visit("enableDefaultAttackLocking", &Self::enableDefaultAttackLocking);
  visit("stageTime", &Self::stageTime);
  visit("isBattleEnded", &Self::isBattleEnded);
}

}  // namespace

void StatusData::Describe(engine::TypeBuilder<StatusData>& type) {
  using Self = StatusData;
  type.In("Room").Properties<&Self::raw>();
  ForEachValue([&](const char* key, auto member) { type.Property(key, member); });
  // Not in the list above, so `Initalize` doesn't reset it either.
  type.Properties<&Self::isWinCameraCompleted>();
  type.Methods<&Self::SetFreePicking, &Self::SetLookAtTargetOnRunning>();
}

void StatusData::Initalize(const engine::ScriptTable& table) {
  raw_ = table;
  const TableRow row(table);
  ForEachValue([&](const char* key, auto member) {
    // Clears what an earlier table set, in case `Read` leaves the member as it is.
    this->*member = {};
    row.Read(key, this->*member);
  });
}

engine::ScriptTable StatusData::raw() {
  // Keeps the new table, so that later calls return the same one.
  if (!raw_) raw_ = UtilEx::NewLuaTable(0, 0);
  return raw_;
}

}  // namespace battle
