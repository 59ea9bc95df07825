// The way of responses and pushes from the thread that decodes them to the game's callbacks.
#pragma once

#include "net/log/TrafficLog.h"
#include "net/session/EventManager.h"

namespace net {

// Gets the message and the milliseconds since the request was sent or the handler registered. A request that
// will not be answered any more ends with a null message.
using GameCallback = std::function<void(const engine::Json& message, int32_t elapsedMs)>;

enum class CallbackThread {
  Main,
  Decoding,  // whichever decodes the message or ends the connection; the callback guards what it touches
};

// Traces each message and hands it to the callback. Only the main thread lets go of the callback, so that it
// may hold scripts' functions and handles to engine objects.
PomeloNet::NetCallback BuildCBFunc(std::string route, GameCallback callback,
                                   CallbackThread thread = CallbackThread::Main);

// As BuildCBFunc, for one request that must end exactly once: the callback is called with the answer, or with
// null when the connection has let go of it without one.
class OpenRequest {
 public:
  OpenRequest(std::string route, GameCallback callback, CallbackThread thread = CallbackThread::Main,
              PomeloNet::ResponseTrace* trace = PomeloNet::TraceResponse);

  PomeloNet::NetCallback GetCallback() const;
  // Calls ask(callback) to send the request. When that throws, the caller has learnt of the failure and the
  // request ends without a call.
  template <class Ask>
  void Send(Ask ask) {
    try {
      ask(GetCallback());
    } catch (...) {
      Withdraw();
      throw;
    }
  }

 private:
  void Withdraw();

  struct Ending;
  std::shared_ptr<Ending> ending_;
};

}  // namespace net
