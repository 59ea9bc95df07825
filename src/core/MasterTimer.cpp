/*
 * Holds one callback and its due time, both changed only through the job thread, which asks
 * `TakeDue` what to run next.
 */
#include "core/MasterTimer.h"

#include <utility>

namespace core {

int64_t MasterTimer::NowMs() const {
  return std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now().time_since_epoch()).count();
}

void MasterTimer::Set(int64_t delayMs, std::function<void()> wake) {
  thread_.Change([&] {
    // The replaced callback ends up in the parameter and is destroyed after `Change` has returned.
    wake_.swap(wake);
    due_ = Clock::now() + std::chrono::milliseconds(delayMs);
  });
}

void MasterTimer::Cancel() {
  std::function<void()> cancelled;
  thread_.Change([&] { wake_.swap(cancelled); });
}

engine::JobThread::Next MasterTimer::TakeDue() {
  // Not due yet: no job, only the time to wait for. Otherwise the callback is moved out, so it
  // runs once.
  if (wake_ && Clock::now() < due_) return {nullptr, due_};
  return {std::exchange(wake_, nullptr), {}};
}

}  // namespace core
