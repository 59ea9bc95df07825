// Timed calls on a thread of their own, apart from the game's clock and frames.
#pragma once

#include <cstdint>
#include <functional>

namespace PomeloNet {

class Timers {
 public:
  virtual ~Timers() = default;

  // Milliseconds of a clock that only runs forward.
  virtual int64_t Now() const = 0;
  // Calls `action` after `delayMs`, then every `periodMs` unless that is 0. What it throws is logged.
  // Returns an id above 0.
  virtual uint64_t Start(int64_t delayMs, int64_t periodMs, std::function<void()> action) = 0;
  // From any thread, also from inside the action. A call that is running is not waited for.
  virtual void Stop(uint64_t id) = 0;
};

// The process's timers; one thread runs all of them.
Timers& SystemTimers();

}  // namespace PomeloNet
