/*
 * Runs routines step by step on a clock that is read once a frame. LTime::DoStart sets the origin,
 * and LTime::DoUpdate must come before CoroutineHelper::DoUpdate in a frame, as waits are measured
 * with its values. LTimer builds its second counter, conditional waits and delays as such
 * routines. Actions for the main thread take a separate path: a locked list that LTimer::DoUpdate
 * empties.
 */
#include "core/unused/CoroutineHelper.h"

#include <limits>
#include <mutex>
#include <utility>

#include "core/Logging.h"

namespace Lockstep::Util {
namespace {

float Seconds(std::chrono::steady_clock::duration time) {
  return std::chrono::duration<float>(time).count();
}

struct RoutineInfo {
  std::shared_ptr<LRoutine> routine;
  // Negative until the routine asks for a wait; until then it is stepped in each pass.
  float seconds = -1;
  float beginTime = 0;

  void RecordWait() {
    const float wait = routine->WaitForSeconds();
    // Keeps the previous wait, which is already over, so the routine goes on in the next pass.
    if (wait < 0) return;
    seconds = wait;
    beginTime = LTime::timeSinceLevelLoad;
  }
  bool MayGoOn() const { return seconds < 0 || LTime::timeSinceLevelLoad - beginTime > seconds; }
};

// Recursive, as a step may start another routine.
std::recursive_mutex runnerLock;
std::vector<RoutineInfo> lstRoutine;

// Separate from `runnerLock`, so that adding an action needn't wait for a running step.
std::mutex _mainThreadLock;
std::vector<LTimer::Action> _mainThreadActions;

// Returns whether the call ended without a std::exception, which it logs.
template <class F>
bool Guard(F&& call) {
  try {
    call();
    return true;
  } catch (const std::exception& error) {
    Logging::Debug::LogError(error);
    return false;
  }
}

// The first step, made at the start, sets the counter to 0, and each later one raises it after a
// wait of more than a second.
class Ticker final : public LRoutine {
 public:
  bool Step() override {
    if (std::exchange(started_, true)) {
      ++LTimer::CurrentTick;
      // Guarded here, as an exception that leaves Step would end the ticker.
      Guard([] { LTimer::OnTickPerSeconds(LTimer::CurrentTick); });
    } else {
      LTimer::CurrentTick = 0;
    }
    return true;
  }
  float WaitForSeconds() const override { return 1; }

 private:
  bool started_ = false;
};

// Waits as long as the condition equals `waitWhile_`. The handler gets true if the condition ended
// the wait and false after the timeout. With 1 second and frames of 0.4, three steps lower `left_`
// to -0.2 and the fourth reports false.
class Wait final : public LRoutine {
 public:
  Wait(LTimer::Condition condition, bool waitWhile, LTimer::DoneHandler done, float left)
      : condition_(std::move(condition)), waitWhile_(waitWhile), done_(std::move(done)), left_(left) {}
  bool Step() override {
    if (left_ > 0 && condition_() == waitWhile_) {
      left_ -= LTime::deltaTime;
      return true;
    }
    if (const auto call = std::exchange(done_, nullptr)) call(left_ > 0);
    return false;
  }

 private:
  LTimer::Condition condition_;
  bool waitWhile_;
  LTimer::DoneHandler done_;
  float left_;
};

class Delay final : public LRoutine {
 public:
  Delay(float time, LTimer::Action callback) : time_(time), callback_(std::move(callback)) {}
  bool Step() override {
    // The first step only makes the runner ask for the wait; the second one comes after it.
    if (!std::exchange(started_, true)) return true;
    if (callback_) callback_();
    return false;
  }
  float WaitForSeconds() const override { return time_; }

 private:
  float time_;
  LTimer::Action callback_;
  bool started_ = false;
};

}  // namespace

void LTime::DoStart() {
  _initTime = lastFrameTime = Clock::now();
}

void LTime::DoUpdate() {
  // One reading serves both values, so the frame times add up to the total.
  const auto now = Clock::now();
  deltaTime = Seconds(now - lastFrameTime);
  timeSinceLevelLoad = Seconds(now - _initTime);
  ++frameCount;
  lastFrameTime = now;
}

float LTime::realtimeSinceStartup() {
  return Seconds(Clock::now() - _initTime);
}

bool WaitForSecondsRealtime::keepWaiting() {
  // Negative means not started. With a `waitTime` of 2, a first call at 5 sets the end to 7; once
  // that is reached, the reset allows another wait.
  if (mWaitUntilTime_ < 0) mWaitUntilTime_ = LTime::realtimeSinceStartup() + waitTime;
  const bool waits = LTime::realtimeSinceStartup() < mWaitUntilTime_;
  if (!waits) mWaitUntilTime_ = -1;
  return waits;
}

void CoroutineHelper::StartCoroutine(std::shared_ptr<LRoutine> routine) {
  if (!routine) return;
  const std::scoped_lock lock(runnerLock);
  // The first step runs immediately on the calling thread and unguarded, so its exception reaches
  // the caller. A routine that ends here isn't listed.
  if (!routine->Step()) return;
  RoutineInfo info{std::move(routine)};
  info.RecordWait();
  lstRoutine.push_back(std::move(info));
}

void CoroutineHelper::DoUpdate() {
  const std::scoped_lock lock(runnerLock);
  // Loops by index: routines started during the loop are appended and also run now.
  for (size_t i = 0; i < lstRoutine.size(); ++i) {
    if (!lstRoutine[i].MayGoOn()) continue;
    // Holds its own pointer, as the step may append to the list and move its entries.
    const std::shared_ptr<LRoutine> routine = lstRoutine[i].routine;
    bool goesOn = false;
    Guard([&] { goesOn = routine->Step(); });
    if (goesOn) {
      lstRoutine[i].RecordWait();
    } else {
      lstRoutine[i].routine = nullptr;
      // Makes MayGoOn false, so that the empty entry isn't stepped before it is erased below.
      lstRoutine[i].seconds = std::numeric_limits<float>::infinity();
    }
  }
  std::erase_if(lstRoutine, [](const RoutineInfo& info) { return !info.routine; });
}

// Call once: each call adds another ticker that raises the same counter.
void LTimer::DoStart() {
  CoroutineHelper::StartCoroutine(std::make_shared<Ticker>());
}

void LTimer::DoUpdate() {
  std::vector<Action> actions;
  {
    const std::scoped_lock lock(_mainThreadLock);
    // The actions run without the lock, so they may call OnMainThread; what they add waits for the
    // next call.
    actions.swap(_mainThreadActions);
  }
  for (const Action& action : actions) Guard(action);
}

void LTimer::OnMainThread(Action action) {
  const std::scoped_lock lock(_mainThreadLock);
  _mainThreadActions.push_back(std::move(action));
}

void LTimer::WaitUntil(Condition condition, DoneHandler doneCallback, float timeoutSeconds) {
  CoroutineHelper::StartCoroutine(
      std::make_shared<Wait>(std::move(condition), false, std::move(doneCallback), timeoutSeconds));
}
void LTimer::WaitWhile(Condition condition, DoneHandler doneCallback, float timeoutSeconds) {
  CoroutineHelper::StartCoroutine(
      std::make_shared<Wait>(std::move(condition), true, std::move(doneCallback), timeoutSeconds));
}
void LTimer::AfterSeconds(float time, Action callback) {
  CoroutineHelper::StartCoroutine(std::make_shared<Delay>(time, std::move(callback)));
}

}  // namespace Lockstep::Util
