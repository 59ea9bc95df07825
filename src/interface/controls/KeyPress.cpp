#include "interface/controls/KeyPress.h"

#include "lockstep/loop/LockstepManager.h"

namespace interface {

using battle::BattleKeyState;

namespace {

// Seconds from a press to its release, if the finger was lifted before.
constexpr double kTapSeconds = 0.1;
// Seconds to wait for a release to reach the simulation.
constexpr double kTimeoutSeconds = 0.5;
constexpr size_t kMostWaiting = 3;  // presses and releases not sent yet: enough for a release and a whole tap

}  // namespace

void KeyPress::Send(const Change& change) {
  sent_ = change.state;
  leftAt_.reset();
  if (player) player->GetInputManager().OnBattleKey(key_, change.state, change.dir, change.storage);
}

bool KeyPress::IsFree() const {
  const auto& lockstep = battle::LockstepManager::Instance;
  if (sent_ == BattleKeyState::KeyNone || !player || !lockstep) return true;
  // A change that hasn't left yet would be replaced by the next one, for example while missed frames run.
  if (!leftAt_) return false;
  const engine::FrameTime& time = engine::Service<engine::World>().GetTime();
  const double passed = time.realNow - *leftAt_;
  // Don't wait for the next frame if that comes too late.
  if (sent_ == BattleKeyState::KeyDown && lockstep->IsOnline()) return passed + time.realDelta > kTapSeconds;
  return passed >= kTimeoutSeconds || !lockstep->IsOnItsWay(key_);
}

void KeyPress::Add(const Change& change) {
  waiting_.push_back(change);
  Update();
}

void KeyPress::Update() {
  const auto& lockstep = battle::LockstepManager::Instance;
  if (!leftAt_ && lockstep && !lockstep->IsWaiting(key_))
    leftAt_ = engine::Service<engine::World>().GetTime().realNow;
  while (!waiting_.empty() && IsFree()) {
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
