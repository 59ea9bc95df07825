#include "interface/controls/KeyPress.h"

using battle::BattleKeyState;

namespace {

constexpr double kLongestWait = 0.5;  // seconds for a press to arrive in the simulation

double PressTime() {
  return engine::World::Get().GetTime().real_now;
}

}  // namespace

void KeyPress::Send(BattleKeyState state, const battle::LVector3& dir, battle::LFloat storage) {
  if (player) player->GetInputManager().OnBattleKey(key_, state, dir, storage);
}

void KeyPress::Press() {
  phase_ = Phase::Held;
  Send(BattleKeyState::KeyDown, {}, {});
}

void KeyPress::Release(const battle::LVector3& dir, battle::LFloat storage) {
  if (phase_ != Phase::Held) return Send(BattleKeyState::KeyUp, dir, storage);
  phase_ = Phase::Released;
  dir_ = dir;
  storage_ = storage;
  release_by_ = PressTime() + kLongestWait;
  Update();
}

void KeyPress::Update() {
  if (phase_ != Phase::Released) return;
  const bool arrived = !player || player->GetInputManager().IsBattleKeyDown(key_);
  if (!arrived && PressTime() < release_by_) return;
  phase_ = Phase::None;
  Send(BattleKeyState::KeyUp, dir_, storage_);
}

void KeyPress::Cancel() {
  if (phase_ == Phase::None) return;
  phase_ = Phase::None;
  Send(BattleKeyState::KeyUp, {}, {});
}
