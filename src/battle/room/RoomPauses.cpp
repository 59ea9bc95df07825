#include "battle/room/RoomPauses.h"

#include "battle/fighters/ports/LocalControls.h"
#include "battle/room/Room.h"
#include "engine/Guard.h"

namespace battle {
namespace {

// Ticks after which a cutscene's pause ends by itself, as the client that began it may have left. Two
// minutes, longer than any cutscene.
constexpr int32_t kLongestCutscene = 2400;

}  // namespace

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
  for (const auto& player : registry_.GetSteeredPlayers()) player->GetInputManager().ClearBattleKeys();
  // Don't lock the characters that people control: `LocalControls` stops their input instead.
  registry_.PauseCharactersAI();
}

void RoomPauses::UnlockPlay() {
  if (!status_.isBattleEnded) registry_.ResumeCharactersAI();
}

// ---- Cutscenes

void RoomPauses::PauseForCutscene(bool pause) {
  cutsceneControls_ = pause ? LocalControls::Hold() : nullptr;
  if (Room::IsLoading()) return;
  // Clients accept only the next number: first end the cutscenes that this one has replaced.
  for (int32_t number = finishedCutscenes_ + 1; number < cutsceneCount_; ++number) {
    TellCutscene(number, false);
  }
  if (cutsceneCount_ > finishedCutscenes_) TellCutscene(cutsceneCount_, pause);
}

void RoomPauses::TellCutscene(int32_t number, bool pause) {
  changes_.Send("cutscene", engine::Format("{0},{1},", number, pause ? 1 : 0), engine::Json::Object());
}

bool RoomPauses::OnCutscene(ChangeID id) {
  const auto [number, begins] = id.ReadNumbers<2>();
  if (number != finishedCutscenes_ + 1 || begins < 0 || begins > 1) return false;
  if (begins == 0) {
    FinishCutscene();
  } else if (std::exchange(cutsceneTicksLeft_, kLongestCutscene) == 0) {
    LockPlay();
  }
  return true;
}

void RoomPauses::OnFixedUpdate() {
  if (cutsceneTicksLeft_ == 1) {
    FinishCutscene();
  } else if (cutsceneTicksLeft_ > 1) {
    --cutsceneTicksLeft_;
  }
}

// Ends the pause, and this device's cutscene unless it is a later one.
void RoomPauses::FinishCutscene() {
  ++finishedCutscenes_;
  if (std::exchange(cutsceneTicksLeft_, 0) > 0) UnlockPlay();
  if (cutsceneCount_ > finishedCutscenes_) return;
  cutsceneCount_ = finishedCutscenes_;
  // Guarded: an error on this device must not reject the change, which other clients have applied.
  engine::Guard("A cutscene", [] { CutsceneManager::Instance->Stop(); });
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

void RoomPauses::OnStageStart() {
  // Other clients may not show these dialogues.
  for (; Room::IsOnline() && dialogueLockCount_ > 0; --dialogueLockCount_) {
    registry_.ResumeCharactersAI();
  }
  // Other clients have counted none of the cutscenes so far, so all of them together are the first.
  cutsceneCount_ = std::min(cutsceneCount_, 1);
  if (cutsceneCount_ > 0) TellCutscene(1, CutsceneManager::Instance->IsBusy());
}

}  // namespace battle
