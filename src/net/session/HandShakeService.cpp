/*
 * Builds the handshake request and ends the wait for its answer; the reply, the timeout and a
 * closing connection all go through `finish`, where the first one wins.
 */
#include "net/session/HandShakeService.h"

namespace PomeloNet {

using engine::Json;

Json HandShakeService::request(const Json& user) {
  return Json::Object({{"sys", Json::Object({{"version", Version}, {"type", Type}})},
                       {"user", user.IsNull() ? Json::Object() : user}});
}

void HandShakeService::start(NetCallback callback) {
  const std::lock_guard guard(mutex_);
  waiting_ = true;
  callback_ = std::move(callback);
  // The mutex stays locked until `timer_` is set, so a timeout can't get through `finish` before
  // that.
  timer_ = timers_.Start(kTimeOutMs, 0, [service = weak_from_this()] {
    if (const auto self = service.lock()) self->timeOut();
  });
}

bool HandShakeService::finish(NetCallback& callback) {
  const std::lock_guard guard(mutex_);
  if (!waiting_) return false;
  waiting_ = false;
  timers_.Stop(timer_);
  callback = std::exchange(callback_, nullptr);
  return true;
}

void HandShakeService::timeOut() {
  NetCallback callback;
  // The callback runs after `finish` has released the mutex.
  if (finish(callback) && callback) callback(Json::Object({{"code", 300}}), 0);
}

}  // namespace PomeloNet
