#include "battle/room/RoomPauses.h"

#include "battle/fighters/ports/LocalControls.h"
#include "battle/room/Room.h"

namespace battle {

void RoomPauses::Pause() {
  LockPlay();
  LockControls(true);
}

void RoomPauses::Resume() {
  if (!status_.isBattleEnded) registry_.LockCharactersAI(false);
  LockControls(false);
}

void RoomPauses::LockPlay() {
  Refs<Player> people;
  for (const auto& player : registry_.GetRealPlayers()) {
    if (!player->aiEnabled()) people.push_back(player);
  }
  for (const auto& player : people) player->GetInputManager().ClearBattleKeys();
  registry_.LockCharactersAI(true);
  // People's characters stay unlocked: `LockControls` stops their input instead.
  for (const auto& player : people) {
    if (player) player->LockCharacterAI(false);
  }
}

void RoomPauses::LockControls(bool lock) {
  if (LocalControls::current) LocalControls::current->Lock(lock);
}

// ---- Cutscenes

void RoomPauses::PauseForCutscene(bool pause) {
  LockControls(pause);
  if (pause) ++cutscenes_;
  if (Room::IsOnline()) {
    TellCutscene(pause);
  } else {
    LockForCutscene(pause);
  }
}

void RoomPauses::TellCutscene(bool pause) {
  changes_.Send("cutscene", engine::Format("{0},{1},", cutscenes_, pause ? 1 : 0), engine::Json::Object());
}

bool RoomPauses::OnCutscene(ChangeID id) {
  const int32_t number = id.TakeNumber();
  const bool pauses = id.TakeNumber() != 0;
  if (number > cutscenesSeen_ + 1) return false;
  if (pauses && number <= cutscenesSeen_) return true;
  if (!pauses) cutscenesSeen_ = number;
  LockForCutscene(pauses);
  return true;
}

void RoomPauses::LockForCutscene(bool lock) {
  if (std::exchange(cutsceneLock_, lock) == lock) return;
  if (lock) {
    LockPlay();
  } else if (!status_.isBattleEnded) {
    registry_.LockCharactersAI(false);
  }
}

// ---- Dialogues

void RoomPauses::OnStartDialogue() {
  if (Room::IsOnline()) return LockControls(true);
  ++dialogueLocks_;
  Pause();
}

void RoomPauses::OnFinishDialogue() {
  if (Room::IsOnline()) return LockControls(false);
  // A dialogue that ends twice, or began before the room, must not end another pause.
  if (dialogueLocks_ == 0) return;
  --dialogueLocks_;
  Resume();
}

void RoomPauses::ReleaseLoadingLocks() {
  for (; dialogueLocks_ > 0; --dialogueLocks_) registry_.LockCharactersAI(false);
  const bool isShown = cutsceneLock_;
  LockForCutscene(false);
  if (cutscenes_ > 0) TellCutscene(isShown);
}

}  // namespace battle
