// Unused: the program waits with engine/Routine.h, core/Async.h and TimerScheduler.
// Clock, coroutine runner and main-thread queue of the simulation library. They only run when updated: once
// per frame call LTime, then CoroutineHelper, then LTimer.
#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>

#include "engine/base/Delegate.h"

namespace Lockstep::Util {

// Frame count and monotonic times in seconds.
class LTime {
 public:
  static inline int32_t frameCount = 0;
  static inline float deltaTime = 0;
  static inline float timeSinceLevelLoad = 0;
  static void DoStart();
  static void DoUpdate();
  static float realtimeSinceStartup();

 private:
  using Clock = std::chrono::steady_clock;
  static inline Clock::time_point _initTime;
  static inline Clock::time_point lastFrameTime;
};

// A coroutine that runs in steps and may wait between them.
class LRoutine {
 public:
  virtual ~LRoutine() = default;
  // False when the routine has ended.
  virtual bool Step() = 0;
  // Seconds to wait before the next step; a negative value keeps the last wait.
  virtual float WaitForSeconds() const { return -1; }
};

// Lets a routine of the engine wait while `keepWaiting` returns true.
class CustomYieldInstruction {
 public:
  virtual ~CustomYieldInstruction() = default;
  virtual bool keepWaiting() = 0;
  bool Step() { return keepWaiting(); }
};

// Waits for real time. The time starts at the first call of keepWaiting, and again after each wait.
class WaitForSecondsRealtime final : public CustomYieldInstruction {
 public:
  explicit WaitForSecondsRealtime(float time) : waitTime(time) {}
  float waitTime;
  bool keepWaiting() override;

 private:
  float mWaitUntilTime_ = -1;
};

class CoroutineHelper {
 public:
  // Runs the first step immediately. Thread-safe; may be called inside a step.
  static void StartCoroutine(std::shared_ptr<LRoutine> routine);
  // Runs all steps that are due, in the order in which the routines were started. Logs exceptions and ends
  // the routine.
  static void DoUpdate();
};

class LTimer {
 public:
  using Action = std::function<void()>;
  using Condition = std::function<bool()>;
  using DoneHandler = std::function<void(bool isSuccessful)>;

  // Raised once a second with `CurrentTick`, the number of these events since `DoStart`.
  static inline engine::Event<int64_t> OnTickPerSeconds;
  static inline int64_t CurrentTick = 0;

  static void DoStart();
  // Runs the queued actions; logs exceptions and continues.
  static void DoUpdate();
  // Thread-safe.
  static void OnMainThread(Action action);
  static void ExecuteOnMainThread(Action action) { OnMainThread(std::move(action)); }

  // After `timeoutSeconds` the handler gets false, without another test of the condition.
  static void WaitUntil(Condition condition, DoneHandler doneCallback, float timeoutSeconds);
  static void WaitWhile(Condition condition, DoneHandler doneCallback, float timeoutSeconds);
  static void AfterSeconds(float time, Action callback);
};

}  // namespace Lockstep::Util
