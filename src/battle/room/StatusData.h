// State of the running stage, as scripts set it.
#pragma once

#include "battle/data/TableRow.h"

namespace battle {

struct StatusData {
  static void Describe(engine::TypeBuilder<StatusData>& type);

  int32_t stageID = 0;
  int32_t modeType = 0;
  int32_t stageLevel = 0;
  int32_t stageLevelAddition = 0;
  bool isCompleted = false;
  bool isFullMapBattle = false;
  bool isFullMapActive = false;
  bool isMinimapEnabled = false;
  bool autoSwitchCameraToPlayer = false;
  bool autoSwitchCameraToMonster = false;
  bool enablePlayerIntro = false;
  bool freePicking = false;  // rewards fly to the player from anywhere
  bool mapIndicatorEnabled = false;
  int32_t lookAtTargetOnRunning = 0;
  bool enableDefaultAttackLocking = false;
  bool isWinCameraCompleted = false;  // set by the room
  LFloat stageTime;                   // seconds
  bool isBattleEnded = false;

  engine::ScriptTable raw();
  // Reads all values but `isWinCameraCompleted` from `table`.
  void Initalize(const engine::ScriptTable& table);
  void SetFreePicking(bool valid) { freePicking = valid; }
  void SetLookAtTargetOnRunning(int32_t lockType) { lookAtTargetOnRunning = lockType; }

 private:
  engine::ScriptTable raw_;
};

}  // namespace battle
