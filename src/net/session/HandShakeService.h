// Waits for the server's answer to the handshake. The caller's callback runs once: with the answer, or after
// ten seconds without one.
#pragma once

#include <memory>
#include <mutex>
#include <string>

#include "net/session/EventManager.h"
#include "net/session/Timers.h"

namespace PomeloNet {

class HandShakeService : public std::enable_shared_from_this<HandShakeService> {
 public:
  static constexpr std::string_view Version = "0.3.0";
  // Client type sent to the server, which must know it.
  static inline std::string Type = "game-android";
  static constexpr int64_t kTimeOutMs = 10'000;

  explicit HandShakeService(Timers& timers) : timers_(timers) {}

  // Creates the body of the handshake request.
  static engine::Json request(const engine::Json& user);

  void start(NetCallback callback);
  // Ends the wait and returns the caller's callback, which may be empty. False if nothing was waiting.
  bool finish(NetCallback& callback);

 private:
  void timeOut();

  Timers& timers_;
  std::mutex mutex_;
  bool waiting_ = false;
  uint64_t timer_ = 0;
  NetCallback callback_;
};

}  // namespace PomeloNet
