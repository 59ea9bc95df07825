// The device's clocks: monotonic, UTC and local time. Safe from any thread.
// The frame loop has clocks of its own: World::GetTime().
#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <memory>

#include "engine/Service.h"

namespace engine {

class Clock {
 public:
  using Local = std::chrono::local_time<std::chrono::milliseconds>;

  static std::unique_ptr<Clock> Make();
  virtual ~Clock() = default;

  // Never goes back. Its zero point is arbitrary, so only differences count.
  virtual std::chrono::nanoseconds Monotonic() const = 0;
  virtual int64_t UtcMilliseconds() const = 0;
  // How many seconds local time is ahead of UTC at the moment `utcMilliseconds`.
  virtual std::chrono::seconds LocalOffset(int64_t utcMilliseconds) const = 0;
  virtual void SleepUntil(std::chrono::nanoseconds monotonic) = 0;

  Local LocalTime() const { return LocalTime(UtcMilliseconds()); }
  Local LocalTime(int64_t utcMilliseconds) const {
    return Local(std::chrono::milliseconds(utcMilliseconds) + LocalOffset(utcMilliseconds));
  }
};

// `start` comes from Clock::Monotonic.
inline float SecondsSince(std::chrono::nanoseconds start) {
  return std::chrono::duration<float>(Service<Clock>().Monotonic() - start).count();
}

// A clock that moves only by `Advance` and `SleepUntil`, which doesn't wait.
class SteppedClock : public Clock {
 public:
  explicit SteppedClock(int64_t utcMilliseconds = 0) : start_(utcMilliseconds) {}
  void Advance(std::chrono::nanoseconds time) { now_ += time.count(); }
  void SetLocalOffset(std::chrono::seconds offset) { offset_ = offset; }

  std::chrono::nanoseconds Monotonic() const override { return std::chrono::nanoseconds(now_); }
  int64_t UtcMilliseconds() const override { return start_ + now_ / 1'000'000; }
  std::chrono::seconds LocalOffset(int64_t) const override { return offset_; }
  void SleepUntil(std::chrono::nanoseconds monotonic) override {
    if (monotonic.count() > now_) now_ = monotonic.count();
  }

 private:
  const int64_t start_;
  std::atomic<int64_t> now_{0};
  std::chrono::seconds offset_{0};
};

}  // namespace engine
