/*
 * Implements `Clock` with the clocks of the standard library and the time zone data of the C
 * library.
 */
#include "engine/Clock.h"

#include <ctime>
#include <thread>

namespace engine {
namespace {

class SystemClock final : public Clock {
  std::chrono::nanoseconds Monotonic() const override {
    return std::chrono::steady_clock::now().time_since_epoch();
  }
  int64_t UtcMilliseconds() const override {
    return std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now())
        .time_since_epoch()
        .count();
  }
  std::chrono::seconds LocalOffset(int64_t utcMilliseconds) const override {
    // `floor` rounds down before 1970 too: -1 ms belongs to second -1, not 0.
    const time_t seconds =
        std::chrono::floor<std::chrono::seconds>(std::chrono::milliseconds(utcMilliseconds)).count();
    tm local{};
    tzset();  // otherwise `localtime_r` keeps the time zone of its first call
    return std::chrono::seconds(localtime_r(&seconds, &local) ? local.tm_gmtoff : 0);
  }
  void SleepUntil(std::chrono::nanoseconds monotonic) override {
    // The count is taken as time since the epoch of `steady_clock`, so it must derive from
    // `Monotonic`. A moment in the past returns at once.
    std::this_thread::sleep_until(std::chrono::steady_clock::time_point(monotonic));
  }
};

}  // namespace

std::unique_ptr<Clock> Clock::Make() {
  return std::make_unique<SystemClock>();
}

}  // namespace engine
