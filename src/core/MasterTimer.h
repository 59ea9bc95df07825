// A single alarm on its own thread, and the monotonic clock that it uses.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/base/JobThread.h"

namespace core {

// Clock and alarm for the timer scheduler; tests replace them.
class Alarm {
 public:
  virtual ~Alarm() = default;
  virtual int64_t NowMs() const = 0;
  // Calls `wake` once after the delay, on any thread. Setting the alarm again replaces the earlier one.
  virtual void Set(int64_t delayMs, std::function<void()> wake) = 0;
  virtual void Cancel() = 0;
};

class MasterTimer final : public Alarm {
 public:
  int64_t NowMs() const override;
  void Set(int64_t delayMs, std::function<void()> wake) override;
  void Cancel() override;

 private:
  using Clock = engine::JobThread::Clock;
  engine::JobThread::Next TakeDue();

  std::function<void()> wake_;
  Clock::time_point due_;
  engine::JobThread thread_{[this] { return TakeDue(); }};  // last member: uses the others from the start
};

}  // namespace core
