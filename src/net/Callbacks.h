// The way of responses and pushes from the thread that decodes them to the game's callbacks.
#pragma once

#include "net/log/TrafficLog.h"
#include "net/session/EventManager.h"

namespace net {

// Gets the message and the milliseconds since the request was sent or the handler registered. A request that
// was sent and will not be answered any more ends with a null message.
using GameCallback = std::function<void(const engine::Json& message, int32_t elapsedMs)>;

enum class CallbackThread {
  Main,
  Decoding,  // whichever decodes the message or ends the connection; the callback guards what it touches
};

// Traces each message and hands it to the callback. Only the main thread lets go of the callback, so that it
// may hold scripts' functions and handles to engine objects.
PomeloNet::NetCallback BuildCBFunc(std::string route, GameCallback callback,
                                   CallbackThread thread = CallbackThread::Main);

// As BuildCBFunc, for one request. Once sent it ends exactly once: with the answer, or with null when the
// connection has let go of it without one. What was never sent stays silent, as its sender knows.
class OpenRequest {
 public:
  OpenRequest(std::string route, GameCallback callback, CallbackThread thread = CallbackThread::Main,
              PomeloNet::ResponseTrace* trace = PomeloNet::TraceResponse);

  // Calls ask(callback), which tells whether it has sent the request; so does this.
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
