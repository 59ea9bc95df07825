#include "interface/controls/KeyPress.h"

#include "lockstep/loop/LockstepManager.h"

namespace interface {

using battle::BattleKeyState;

namespace {

// Seconds to wait for a sent press or release to reach the simulation.
constexpr double kTimeoutSeconds = 0.5;
constexpr size_t kMostWaiting = 3;  // presses and releases not sent yet: enough for a release and a whole tap

double PressTime() {
  return engine::Service<engine::World>().GetTime().realNow;
}

}  // namespace

void KeyPress::Send(const Change& change) {
  sent_ = change.state;
  arrivesBy_ = PressTime() + kTimeoutSeconds;
  holdsOlder_ = player && player->GetInputManager().IsBattleKeyDown(key_);
  if (player) player->GetInputManager().OnBattleKey(key_, change.state, change.dir, change.storage);
}

bool KeyPress::HasArrived() {
  if (sent_ == BattleKeyState::KeyNone || !player || PressTime() >= arrivesBy_) return true;
  const bool isDown = player->GetInputManager().IsBattleKeyDown(key_);
  holdsOlder_ = holdsOlder_ && isDown;
  // A stick that aims sends its press again and again: the first one counts.
  if (sent_ == BattleKeyState::KeyDown && isDown && !holdsOlder_) return true;
  // The simulation may have cleared a key that it got, as it does when the weapon changes.
  const auto& lockstep = battle::LockstepManager::Instance;
  return !lockstep || !lockstep->IsOnItsWay(key_);
}

void KeyPress::Add(const Change& change) {
  waiting_.push_back(change);
  Update();
}

void KeyPress::Update() {
  while (!waiting_.empty() && HasArrived()) {
    Send(waiting_.front());
    waiting_.pop_front();
  }
}

void KeyPress::Press() {
  held_ = true;
  // `waiting_` is full after many quick taps, and its last entry is a release. Drop that release instead of
  // adding this press: the key then stays pressed.
  if (waiting_.size() >= kMostWaiting) return waiting_.pop_back();
  Add({BattleKeyState::KeyDown, {}, {}});
}

void KeyPress::Release(const battle::LVector3& dir, battle::LFloat storage, bool actsAlone) {
  held_ = false;
  const Change release{BattleKeyState::KeyUp, dir, storage};
  if (actsAlone && waiting_.empty()) return Send(release);
  Add(release);
}

void KeyPress::Cancel() {
  held_ = false;
  waiting_.clear();
  if (sent_ == BattleKeyState::KeyDown) Send({BattleKeyState::KeyUp, {}, {}});
}

}  // namespace interface
