// Timers on their own thread, independent of the game's clock and frames.
#pragma once

#include <cstdint>
#include <functional>

namespace PomeloNet {

class Timers {
 public:
  virtual ~Timers() = default;

  // Milliseconds of a monotonic clock.
  virtual int64_t NowMs() const = 0;
  // Calls `action` after `delayMs`, and then every `periodMs` unless that is 0. Logs its exceptions. Returns
  // an id above 0.
  virtual uint64_t Start(int64_t delayMs, int64_t periodMs, std::function<void()> action) = 0;
  // May be called on any thread, also inside the action. Doesn't wait for a running action.
  virtual void Stop(uint64_t id) = 0;
};

// The process's timers; all actions run on one thread.
Timers& SystemTimers();

}  // namespace PomeloNet
