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

void RoomPauses::CountReplacedCutscene() {
  if (Room::IsOnline() && CutsceneManager::Instance->IsPending()) ++cutsceneCount_;
}

void RoomPauses::PauseForCutscene(bool pause) {
  cutsceneControls_ = pause ? LocalControls::Hold() : nullptr;
  if (pause) ++cutsceneCount_;
  if (!Room::IsOnline()) return LockForCutscene(pause);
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
  } else {
    LockForCutscene(true);
    cutsceneTicksLeft_ = kLongestCutscene;
  }
  return true;
}

void RoomPauses::OnFixedUpdate() {
  if (cutsceneTicksLeft_ > 0 && --cutsceneTicksLeft_ == 0) FinishCutscene();
}

// Ends the pause, and this device's cutscene unless it is a later one.
void RoomPauses::FinishCutscene() {
  ++finishedCutscenes_;
  cutsceneTicksLeft_ = 0;
  LockForCutscene(false);
  // A cutscene that still waits for the dark screen is counted only when it begins.
  const int32_t shown = cutsceneCount_ + (CutsceneManager::Instance->IsPending() ? 1 : 0);
  cutsceneCount_ = std::max(cutsceneCount_, finishedCutscenes_);
  if (shown > finishedCutscenes_) return;
  // Guarded: an error on this device must not reject the change, which other clients have applied.
  engine::Guard("A cutscene", [] { CutsceneManager::Instance->Stop(); });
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
  for (; dialogueLockCount_ > 0; --dialogueLockCount_) registry_.ResumeCharactersAI();
  const bool isShown = cutsceneLock_;
  LockForCutscene(false);
  // Other clients have counted none of these cutscenes, so all of them together are the first.
  cutsceneCount_ = std::min(cutsceneCount_, 1);
  if (cutsceneCount_ > 0) TellCutscene(1, isShown);
}

}  // namespace battle
