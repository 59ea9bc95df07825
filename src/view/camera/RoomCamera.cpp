#include "view/camera/RoomCamera.h"

#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "battle/fighters/ports/LocalControls.h"
#include "battle/room/BlackScreen.h"
#include "battle/room/Room.h"
#include "engine/Guard.h"
#include "lockstep/loop/LockstepManager.h"
#include "script_slots/LuaFunctionHelper.h"
#include "view/camera/GameMainCamera.h"

namespace battle {
namespace {

// Hides the battle's interface until the returned pointer is released. Several callers may hide it at the
// same time.
std::shared_ptr<void> HoldBattleUIs() {
  static core::HeldSwitch shown([](bool on) {
    using script_slots::LuaFunctionHelper;
    if (LuaFunctionHelper::EnableBattleUIs)
      engine::Guard("The battle's interface", [=] { LuaFunctionHelper::EnableBattleUIs(on); });
  });
  return shown.Hold();
}

}  // namespace

int32_t RoomCamera::Play(const std::string& animation, std::function<void()> completed) {
  const int32_t number = ++requested_;
  entrances_.push_back({number, animation, std::move(completed)});
  if (entrances_.size() == 1) engine::Guard("Entrance", [this] { Next(); });
  return number;
}

void RoomCamera::End(int32_t entrance) {
  const auto found = std::ranges::find(entrances_, entrance, &Entrance::number);
  if (entrance == 0 || found == entrances_.end()) return;
  if (found != entrances_.begin()) {
    entrances_.erase(found);
    return;
  }
  found->completed = nullptr;
  // Don't fade while missed frames run: the player would have to wait for it.
  const bool fades = !heldOff_.empty() && !LockstepManager::IsCatchingUp();
  engine::Guard("Entrance", [&] { fades ? Finish() : Hide(); });
}

void RoomCamera::Next() {
  if (entrances_.empty()) return;
  if (!CanPlay()) return Hide();
  Cover(&RoomCamera::Show);
}

engine::LegacyAnimation* RoomCamera::FindPlayer() const {
  auto* const player = GetSceneObject().GetComponentInChildren<engine::LegacyAnimation>(true);
  if (!player || !player->IsEnabled() || !player->HasClip(entrances_.front().animation)) return nullptr;
  // This camera's own object is switched on for the entrance.
  for (const engine::Transform* at = &player->GetTransform(); at != &GetTransform(); at = at->GetParent()) {
    if (!at->GetSceneObject().IsActiveSelf()) return nullptr;
  }
  return player;
}

bool RoomCamera::CanPlay() const {
  const engine::Transform* const above = GetTransform().GetParent();
  return IsAlive() && IsEnabled() && (!above || above->GetSceneObject().IsActiveInHierarchy()) &&
         FindPlayer() && script_slots::LuaFunctionHelper::FadeInBlackScreen &&
         script_slots::LuaFunctionHelper::FadeOutBlackScreen;
}

void RoomCamera::Cover(void (RoomCamera::*step)()) {
  BlackScreen::Cover(darkness_, {this, [this, step, entrance = ended_] {
                                   if (entrance == ended_ && !entrances_.empty()) (this->*step)();
                                 }});
}

void RoomCamera::Show() {
  // The camera may have been hidden while the screen turned dark.
  if (!CanPlay()) return Hide();
  TakeOver();
  GetSceneObject().SetActive(true);
  clipEnd_ = 0;
  if (auto* const player = FindPlayer()) {
    const std::string& animation = entrances_.front().animation;
    player->Play(animation);
    // A looping clip may have been playing before.
    const auto* const clip = player->FindState(animation);
    clipEnd_ = clip->time + clip->GetLength();
  }
  darkness_.reset();
}

// Ends the monster's entrance with its clip: a looping clip after one round, any clip as soon as it is
// stopped.
void RoomCamera::OnFrame() {
  if (!clipEnd_) return;
  const std::string& animation = entrances_.front().animation;
  engine::LegacyAnimation* const player = FindPlayer();
  if (!player || !player->IsPlaying(animation) || player->FindState(animation)->time >= *clipEnd_) Finish();
}

void RoomCamera::Finish() {
  clipEnd_.reset();
  Cover(&RoomCamera::Hide);
}

void RoomCamera::Hide() {
  if (entrances_.empty()) return;
  clipEnd_.reset();
  // Keep the screen dark until `Next` has begun the next monster's entrance, if there is one.
  const auto darkness = std::exchange(darkness_, nullptr);
  if (!std::exchange(heldOff_, {}).empty()) GetSceneObject().SetActive(false);
  const uint32_t ended = ++ended_;
  entrances_.front().number = 0;
  // Remove the ended element of `entrances_` only after its callback. If the callback calls `Play`, the new
  // element then waits for `Next` below.
  const std::function<void()> completed = std::exchange(entrances_.front().completed, nullptr);
  engine::Guard("Entrance", [&] {
    if (completed) completed();
  });
  if (ended != ended_) return;  // the callback has ended all entrances, or destroyed this camera
  entrances_.pop_front();
  Next();
}

void RoomCamera::TakeOver() {
  heldOff_ = {LocalControls::Hold(), HoldBattleUIs(), GameMainCamera::Instance->HoldOff()};
  // Release the keys that the player is pressing. Online, all clients have done this when the controls were
  // locked.
  Player* const self = Battlefield::current->GetSelfPlayer();
  if (self && !Room::IsOnline()) self->GetInputManager().ClearBattleKeys();
}

// Ends the monster's entrance if this camera is hidden meanwhile.
void RoomCamera::OnDisabled() {
  if (!heldOff_.empty()) engine::Guard("Entrance", [this] { Hide(); });
}

void RoomCamera::EndAll() {
  if (entrances_.empty()) return;
  clipEnd_.reset();
  // Clear `heldOff_` first, so that `OnDisabled` doesn't begin the next entrance.
  const bool isShown = !std::exchange(heldOff_, {}).empty();
  if (isShown && IsAlive()) GetSceneObject().SetActive(false);
  darkness_.reset();
  ++ended_;
  for (const Entrance& entrance : std::exchange(entrances_, {})) {
    engine::Guard("Entrance", [&] {
      if (entrance.completed) entrance.completed();
    });
  }
}

}  // namespace battle
