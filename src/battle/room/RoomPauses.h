// Who may act in a battle: pauses, dialogues and cutscenes hold everybody's AI and this device's controls.
#pragma once

#include "battle/room/RoomChanges.h"
#include "battle/room/RoomRegistry.h"
#include "battle/room/StatusData.h"

namespace battle {

class RoomPauses {
 public:
  // All of them belong to the room, too.
  RoomPauses(RoomRegistry& registry, const StatusData& status, RoomChanges& changes)
      : registry_(registry), status_(status), changes_(changes) {}

  // Everybody's AI and this device's controls.
  void Pause();
  void Resume();
  // Each client sees a cutscene at its own pace: nobody's AI acts until the first one has seen it.
  void PauseForCutscene(bool pause);
  // In a tick; see Changes.
  bool OnCutscene(ChangeID id);
  // Each player reads it at its own pace.
  void OnStartDialogue();
  void OnFinishDialogue();
  // What this device showed while it loaded held fighters here alone.
  void ReleaseLoadingLocks();

 private:
  void LockPlay();
  static void LockControls(bool lock);
  void TellCutscene(bool pause);
  void LockForCutscene(bool lock);

  RoomRegistry& registry_;
  const StatusData& status_;
  RoomChanges& changes_;
  int32_t cutscenes_ = 0;      // so far, on this device
  int32_t cutscenesSeen_ = 0;  // by anybody
  bool cutsceneLock_ = false;
  int32_t dialogueLocks_ = 0;  // of everybody, offline or before the start
};

}  // namespace battle
