/*
 * Passes timer calls on to one shared scheduler, which is created at first use and which Reset
 * replaces. Real-time timers are driven by the scheduler's own alarm, while those in simulation
 * time advance only through DoUpdate. Both timeouts get a single call out of a repeating timer by
 * stopping it from inside its own callback. NextTick bypasses the scheduler and hands its function
 * to DispatcherEx.
 */
#include "core/TimeInfoManager.h"

#include "core/DispatcherEx.h"
#include "core/ScriptChanges.h"

namespace core {
namespace {

// Returns the owning pointer by reference, so that Reset can replace the scheduler in place.
std::unique_ptr<TimerScheduler>& TimerManager() {
  static std::unique_ptr<TimerScheduler> timerManager = std::make_unique<TimerScheduler>();
  return timerManager;
}

}  // namespace

void TimeInfoManager::Describe(engine::TypeBuilder<TimeInfoManager>& type) {
  // The casts select an overload, as the bare name would be ambiguous.
  type.StaticMethod("StartTimer", static_cast<int64_t (*)(int32_t, int32_t, Action)>(&StartTimer));
  type.StaticMethod("StartTimer", static_cast<int64_t (*)(int32_t, Action)>(&StartTimer));
  type.StaticMethods<&StopTimer, &PauseTimer, &WithTimeout>();
  AddScriptChange<static_cast<int64_t (*)(int64_t, int64_t, Action)>(&StartLTimer)>(type, "StartLTimer");
  AddScriptChange<static_cast<int64_t (*)(int32_t, Action)>(&StartLTimer)>(type, "StartLTimer");
  AddScriptChange<&StopLTimer>(type, "StopLTimer");
  AddScriptChange<&WithLTimeout>(type, "WithLTimeout");
  type.StaticMethods<&NextTick>();
}

TimerScheduler& TimeInfoManager::GetScheduler() {
  return *TimerManager();
}
// Must not be null, as GetScheduler dereferences it. References taken from GetScheduler earlier
// become invalid.
void TimeInfoManager::Reset(std::unique_ptr<TimerScheduler> scheduler) {
  TimerManager() = std::move(scheduler);
}

int64_t TimeInfoManager::StartTimer(int32_t delayMs, int32_t periodMs, Action cb) {
  return GetScheduler().StartTimer(delayMs, periodMs, std::move(cb));
}
void TimeInfoManager::StopTimer(int64_t id) {
  GetScheduler().StopTimer(id);
}
void TimeInfoManager::PauseTimer(int64_t id, bool pause) {
  GetScheduler().PauseTimer(id, pause);
}

// The timer and the returned action share one record, and whichever comes first ends it for both.
TimeInfoManager::Action TimeInfoManager::WithTimeout(Action cb, float sec) {
  struct Record {
    bool isOver = false;
    int64_t timer = 0;
    Action cb;
    void End() {
      if (std::exchange(isOver, true)) return;
      StopTimer(timer);
      // Moves the callback out of the record, so that it is released even if the caller keeps the returned
      // action.
      if (const Action finished = std::exchange(cb, {})) finished();
    }
  };
  auto record = std::make_shared<Record>();
  record->cb = std::move(cb);
  // 1.5 seconds become 1500 ms. Below 1 ms the result is 0 and StartTimer calls End immediately,
  // while `timer` is still 0. No timer has that id, so stopping it does nothing.
  const auto time = engine::TruncateTo<int32_t>(sec * 1000.0f);
  const int64_t id = StartTimer(time, time, [record] { record->End(); });
  record->timer = id;
  return [record] { record->End(); };
}

int64_t TimeInfoManager::StartLTimer(int32_t periodMs, Action cb) {
  return StartLTimer(int64_t{periodMs}, int64_t{periodMs}, std::move(cb));
}
int64_t TimeInfoManager::StartLTimer(int64_t delayMs, int64_t periodMs, Action cb) {
  return GetScheduler().StartLTimer(delayMs, periodMs, std::move(cb));
}
void TimeInfoManager::StopLTimer(int64_t id) {
  GetScheduler().StopLTimer(id);
}

void TimeInfoManager::WithLTimeout(int32_t sec, Action cb) {
  // 3 seconds become 30000. Widening comes first, as the product exceeds 32 bits from 214749
  // seconds on.
  const int64_t raw = int64_t{sec} * Lockstep::Math::LFloat::Precision;
  // Shared, because the action is built before its timer's id is known.
  auto id = std::make_shared<int64_t>(0);
  *id = StartLTimer(raw, raw, [id, cb = std::move(cb)] {
    // Stopped before the callback runs, so that an exception there can't leave the timer
    // repeating.
    StopLTimer(*id);
    if (cb) cb();
  });
}

void TimeInfoManager::NextTick(Action cb) {
  DispatcherEx::RunOnMainThread(std::move(cb));
}
void TimeInfoManager::DoUpdate() {
  GetScheduler().DoUpdate();
}

}  // namespace core
