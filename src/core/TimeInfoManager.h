// The one way for game code and scripts to start and stop timers, and to run something on the main thread.
#pragma once

#include "core/TimerScheduler.h"
#include "engine/TypeBuilder.h"

namespace core {

class TimeInfoManager {
 public:
  using Action = TimerScheduler::Action;
  static void Describe(engine::TypeBuilder<TimeInfoManager>& type);

  // Wall-clock timers in milliseconds.
  static int64_t StartTimer(int32_t delayMs, int32_t periodMs, Action cb);
  static int64_t StartTimer(int32_t periodMs, Action cb) {
    return StartTimer(periodMs, periodMs, std::move(cb));
  }
  static void StopTimer(int64_t id);
  static void PauseTimer(int64_t id, bool pause);
  // Calls `cb` once: when the returned action is called, or else when the seconds are over.
  static Action WithTimeout(Action cb, float sec);

  // Simulation-time timers. The values are raw fixed point (1/10000 s) in spite of their names.
  static int64_t StartLTimer(int32_t periodMs, Action cb);
  static int64_t StartLTimer(int64_t delayMs, int64_t periodMs, Action cb);
  static void StopLTimer(int64_t id);
  // Once, after whole seconds of simulation time.
  static void WithLTimeout(int32_t sec, Action cb);

  static void NextTick(Action cb);
  // Once per tick.
  static void DoUpdate();

  static TimerScheduler& GetScheduler();
  // Replaces the scheduler, with all its jobs; for tests.
  static void Reset(std::unique_ptr<TimerScheduler> scheduler);
};

}  // namespace core
