// Keeps a connection alive: a heartbeat at every interval, and an alarm once the server was silent for more
// than two.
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
    // Whether the client itself doesn't listen, so that the silence says nothing about the server.
    std::function<bool()> isDeaf = [] { return false; };
  };

  // The actions run on a timer thread.
  HeartBeatService(int64_t intervalSeconds, Timers& timers, Actions actions);

  // Does nothing for an interval below a second.
  void start();
  void stop();
  // The server was heard.
  void resetTimeout() { lastTime_ = timers_.Now(); }

 private:
  void tick();

  const int64_t interval_;
  Timers& timers_;
  const Actions actions_;
  std::atomic<int64_t> lastTime_ = 0;
  std::atomic<uint64_t> timer_ = 0;
};

}  // namespace PomeloNet
