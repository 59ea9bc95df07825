// Passes responses and pushes from the decoding thread to the game's callbacks.
#pragma once

#include "net/log/TrafficLog.h"
#include "net/session/EventManager.h"

namespace net {

// Called with the message and the milliseconds since the request was sent or the handler was registered. The
// message is null for a sent request that will not be answered any more.
using GameCallback = std::function<void(const engine::Json& message, int32_t elapsedMs)>;

enum class CallbackThread {
  Main,
  Decoding,  // the thread that decodes the message or closes the connection; the callback must be thread-safe
};

// Wraps the callback of a push: traces each message and passes it on. The callback is destroyed on the main
// thread only, so it may hold script functions and handles to engine objects.
PomeloNet::NetCallback BuildCBFunc(std::string route, GameCallback callback,
                                   CallbackThread thread = CallbackThread::Main);

// Like BuildCBFunc, but for one request. After sending, the callback is called exactly once: with the answer,
// or with null when the connection gives up the request. It isn't called for a request that could not be
// sent.
class OpenRequest {
 public:
  OpenRequest(std::string route, GameCallback callback, CallbackThread thread = CallbackThread::Main,
              PomeloNet::ResponseTrace* trace = PomeloNet::TraceResponse);

  // Calls ask(callback), which sends the request. Returns whether it was sent, as `ask` does.
  template <class Ask>
  bool Send(Ask ask) {
    bool sent = false;
    try {
      sent = ask(Begin());
    } catch (...) {
      Withdraw();
      throw;
    }
    if (!sent) Withdraw();
    return sent;
  }

 private:
  PomeloNet::NetCallback Begin();
  void Withdraw();

  struct Ending;
  std::shared_ptr<Ending> ending_;
};

}  // namespace net
