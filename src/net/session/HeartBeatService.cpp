/*
 * Measures the server's silence at every timer tick and then either sends a heartbeat or reports a
 * failure.
 */
#include "net/session/HeartBeatService.h"

#include "engine/base/Log.h"

namespace PomeloNet {

HeartBeatService::HeartBeatService(int64_t intervalSeconds, Timers& timers, Actions actions)
    : interval_(intervalSeconds * 1000), timers_(timers), actions_(std::move(actions)) {}

void HeartBeatService::start() {
  if (interval_ < 1000) return;
  // Otherwise the first tick would count the silence from time 0.
  resetTimeout();
  lastTick_ = timers_.NowMs();
  timer_ = timers_.Start(interval_, interval_, [service = weak_from_this()] {
    if (const auto self = service.lock()) self->tick();
  });
}

void HeartBeatService::stop() {
  timers_.Stop(timer_.exchange(0));
}

void HeartBeatService::tick() {
  if (actions_.isDeaf()) resetTimeout();
  const int64_t now = timers_.NowMs(), timeout = now - lastTime_;
  // After a pause of the process, packages may still wait in the socket. The next tick judges.
  const bool late = now - lastTick_.exchange(now) >= interval_ + interval_ / 2;
  // With an interval of 10 s, a silence of 20,000 ms still sends a beat and 20,001 ms fails,
  // unless this tick came 15 s or more after the previous one.
  if (timeout > 2 * interval_ && !late) {
    engine::Log::Error("Heartbeat failed after {0}ms", timeout);
    actions_.failed();
  } else {
    actions_.beat();
  }
}

}  // namespace PomeloNet
