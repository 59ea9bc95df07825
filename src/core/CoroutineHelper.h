// The simulation library's own clock, routine runner and main-thread queue. They stand still until somebody
// drives them: LTime, then the runner, then LTimer, once per update.
#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>

#include "engine/base/Delegate.h"

namespace Lockstep::Util {

// Frame count and times in seconds, on the monotonic clock.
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

// Work in steps. After each step it may name a time to wait.
class LRoutine {
 public:
  virtual ~LRoutine() = default;
  // False when it has ended.
  virtual bool Step() = 0;
  // Seconds to wait before the next step; a negative number leaves the last wait in place.
  virtual float WaitForSeconds() const { return -1; }
};

// Something that a routine of the engine steps until it need not wait any more.
class CustomYieldInstruction {
 public:
  virtual ~CustomYieldInstruction() = default;
  virtual bool keepWaiting() = 0;
  bool Step() { return keepWaiting(); }
};

// Counts real time from the first question on, and anew after each wait.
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
  // Makes the first step at once. From any thread, and from inside a step.
  static void StartCoroutine(std::shared_ptr<LRoutine> routine);
  // Steps what is due, in the order of starting. A routine whose step fails is logged and ends.
  static void DoUpdate();
};

class LTimer {
 public:
  using Action = std::function<void()>;
  using Condition = std::function<bool()>;
  using DoneHandler = std::function<void(bool isSuccessful)>;

  // Raised once a second with the seconds counted.
  static inline engine::Event<int64_t> OnTickPerSeconds;
  static inline int64_t CurrentTick = 0;

  static void DoStart();
  // Runs the queued actions; one that fails is logged, and the others run.
  static void DoUpdate();
  // From any thread.
  static void OnMainThread(Action action);
  static void ExecuteOnMainThread(Action action) { OnMainThread(std::move(action)); }

  // Without time left the condition is not asked and the handler gets false.
  static void WaitUntil(Condition condiction, DoneHandler doneCallback, float timeoutSeconds);
  static void WaitWhile(Condition condiction, DoneHandler doneCallback, float timeoutSeconds);
  static void AfterSeconds(float time, Action callback);
};

}  // namespace Lockstep::Util
