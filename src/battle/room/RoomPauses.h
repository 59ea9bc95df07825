// Pauses for menus, dialogues and cutscenes: they lock the AI of all characters and this device's controls.
#pragma once

#include "battle/room/RoomChanges.h"
#include "battle/room/RoomRegistry.h"
#include "battle/room/StatusData.h"

namespace battle {

class RoomPauses {
 public:
  // All three must outlive this object.
  RoomPauses(RoomRegistry& registry, const StatusData& status, RoomChanges& changes)
      : registry_(registry), status_(status), changes_(changes) {}

  // Locks or frees the AI of all characters and this device's controls, for scripts.
  void Pause();
  void Resume();
  // Locks AI and controls until the returned handle is released.
  std::shared_ptr<void> Hold();
  // Call when scripts play a cutscene, before the screen turns dark for it.
  void CountCutscene() { ++cutsceneCount_; }
  // Call with true at the begin of each cutscene, and with false when no other follows at once.
  // The AI stays locked on all clients until the first client has finished the cutscene, which also ends it
  // on the others.
  void PauseForCutscene(bool pause);
  // Locks the AI when a cutscene begins and unlocks it at the cutscene's end, in the same tick on all
  // clients. Accepts only the cutscene after the last finished one.
  bool OnCutscene(ChangeID id);
  // Call once a tick.
  void OnFixedUpdate();
  // Online a dialogue locks only this device's controls, as each player reads at their own speed.
  void OnStartDialogue();
  void OnFinishDialogue();
  // Pauses the match for a cutscene that has begun while loading. Online, dialogues no longer lock the AI.
  void OnStageStart();

 private:
  void LockPlay();
  void UnlockPlay();
  void TellCutscene(int32_t number, bool pause);
  void FinishCutscene();

  RoomRegistry& registry_;
  const StatusData& status_;
  RoomChanges& changes_;
  int32_t cutsceneCount_ = 0;      // number of the last cutscene that this device has played or missed
  int32_t finishedCutscenes_ = 0;  // the same on all clients
  int32_t cutsceneTicksLeft_ = 0;  // ticks until the cutscene's pause ends by itself; 0 without a pause
  std::shared_ptr<void> cutsceneControls_;
  std::vector<std::shared_ptr<void>> dialogueControls_;
  int32_t dialogueLockCount_ = 0;  // AI locks by dialogues, offline or before the match

  // Expires with the room. A hold that is released later then changes nothing.
  std::shared_ptr<RoomPauses> self_{this, [](RoomPauses*) {}};
};

}  // namespace battle
