#include "battle/room/RoomPauses.h"

#include "battle/fighters/ports/LocalControls.h"
#include "battle/room/Room.h"

namespace battle {

void RoomPauses::Pause() {
  LockPlay();
  if (LocalControls::current) LocalControls::current->Lock(true);
}

void RoomPauses::Resume() {
  UnlockPlay();
  if (LocalControls::current) LocalControls::current->Lock(false);
}

std::shared_ptr<void> RoomPauses::Hold() {
  LockPlay();
  return {this, [room = std::weak_ptr(self_), controls = LocalControls::Hold()](void*) {
            if (const auto pauses = room.lock()) pauses->UnlockPlay();
          }};
}

void RoomPauses::LockPlay() {
  RefList<Player> people;
  for (const auto& player : registry_.GetRealPlayers()) {
    if (!player->aiEnabled()) people.push_back(player);
  }
  for (const auto& player : people) player->GetInputManager().ClearBattleKeys();
  registry_.LockAllCharactersAI();
  // Don't lock the characters that people control: `LocalControls` stops their input instead.
  for (const auto& player : people) {
    if (player) player->LockCharacterAI(false);
  }
}

void RoomPauses::UnlockPlay() {
  if (!status_.isBattleEnded) registry_.UnlockAllCharactersAI();
}

// ---- Cutscenes

void RoomPauses::PauseForCutscene(bool pause) {
  cutsceneControls_ = pause ? LocalControls::Hold() : nullptr;
  if (pause) ++cutsceneCount_;
  if (Room::IsOnline()) {
    TellCutscene(pause);
  } else {
    LockForCutscene(pause);
  }
}

void RoomPauses::TellCutscene(bool pause) {
  changes_.Send("cutscene", engine::Format("{0},{1},", cutsceneCount_, pause ? 1 : 0),
                engine::Json::Object());
}

bool RoomPauses::OnCutscene(ChangeID id) {
  const int32_t number = id.TakeNumber();
  const bool pauses = id.TakeNumber() != 0;
  if (number > seenCutsceneCount_ + 1) return false;
  if (pauses && number <= seenCutsceneCount_) return true;
  if (!pauses) seenCutsceneCount_ = number;
  LockForCutscene(pauses);
  return true;
}

void RoomPauses::LockForCutscene(bool lock) {
  if (std::exchange(cutsceneLock_, lock) == lock) return;
  lock ? LockPlay() : UnlockPlay();
}

// ---- Dialogues

void RoomPauses::OnStartDialogue() {
  dialogueControls_.push_back(LocalControls::Hold());
  if (Room::IsOnline()) return;
  ++dialogueLockCount_;
  LockPlay();
}

void RoomPauses::OnFinishDialogue() {
  // A dialogue that ends twice, or began before the room, must not end another pause.
  if (!dialogueControls_.empty()) dialogueControls_.pop_back();
  if (Room::IsOnline() || dialogueLockCount_ == 0) return;
  --dialogueLockCount_;
  UnlockPlay();
}

void RoomPauses::ReleaseLoadingLocks() {
  for (; dialogueLockCount_ > 0; --dialogueLockCount_) registry_.UnlockAllCharactersAI();
  const bool isShown = cutsceneLock_;
  LockForCutscene(false);
  if (cutsceneCount_ > 0) TellCutscene(isShown);
}

}  // namespace battle
