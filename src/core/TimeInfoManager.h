// Starts and stops timers for game code and scripts, and runs functions on the main thread.
#pragma once

#include "core/TimerScheduler.h"
#include "engine/TypeBuilder.h"

namespace core {

class TimeInfoManager {
 public:
  using Action = TimerScheduler::Action;
  static void Describe(engine::TypeBuilder<TimeInfoManager>& type);

  // Timers in real time, in milliseconds.
  static int64_t StartTimer(int32_t delayMs, int32_t periodMs, Action cb);
  static int64_t StartTimer(int32_t periodMs, Action cb) {
    return StartTimer(periodMs, periodMs, std::move(cb));
  }
  static void StopTimer(int64_t id);
  static void PauseTimer(int64_t id, bool pause);
  // Calls `cb` once: when the returned action is called, or after `sec` seconds at the latest.
  static Action WithTimeout(Action cb, float sec);

  // Timers in simulation time. Despite their names, the values are raw fixed-point numbers (1/10000 s).
  static int64_t StartLTimer(int32_t periodMs, Action cb);
  static int64_t StartLTimer(int64_t delayMs, int64_t periodMs, Action cb);
  static void StopLTimer(int64_t id);
  // Runs `cb` once, after `sec` seconds of simulation time.
  static void WithLTimeout(int32_t sec, Action cb);

  static void NextTick(Action cb);
  // Call once a tick.
  static void DoUpdate();

  static TimerScheduler& GetScheduler();
  // Replaces the scheduler and drops all its timers; for tests.
  static void Reset(std::unique_ptr<TimerScheduler> scheduler);
};

}  // namespace core
