// Sends a heartbeat at every interval, and calls `failed` when the server was silent for more than two
// intervals.
#pragma once

#include <atomic>
#include <functional>
#include <memory>

#include "net/session/Timers.h"

namespace PomeloNet {

class HeartBeatService : public std::enable_shared_from_this<HeartBeatService> {
 public:
  struct Actions {
    std::function<void()> beat;
    std::function<void()> failed;
    // Whether the client has stopped reading, so that the server only seems silent.
    std::function<bool()> isDeaf = [] { return false; };
  };

  // The actions run on a timer thread.
  HeartBeatService(int64_t intervalSeconds, Timers& timers, Actions actions);

  // Does nothing for an interval below a second.
  void start();
  void stop();
  // Call when anything was received from the server.
  void resetTimeout() { lastTime_ = timers_.NowMs(); }

 private:
  void tick();

  const int64_t interval_;
  Timers& timers_;
  const Actions actions_;
  std::atomic<int64_t> lastTime_ = 0;  // when anything was received last
  std::atomic<int64_t> lastTick_ = 0;
  std::atomic<uint64_t> timer_ = 0;
};

}  // namespace PomeloNet
