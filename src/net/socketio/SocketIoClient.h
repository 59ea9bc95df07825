// A socket.io client over a websocket, for servers with version 4 of the engine protocol. Answers the
// server's pings itself; all events are delivered inside Update(). Not thread-safe.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "net/socketio/SocketIoSession.h"

namespace net {

class SocketIoClient : public std::enable_shared_from_this<SocketIoClient> {
 public:
  // Called with the name of an event and its first argument, or null if it has none. Besides the server's
  // events there are "open", "error" with an error text, and "close" with the reason. "close" comes once,
  // also if connecting failed.
  using Handler = std::function<void(const std::string& name, const engine::Json& data)>;

  // `url` is the session's address with its query. Throws if it is malformed.
  explicit SocketIoClient(const std::string& url) : session_(SocketIoSession::Create(url)) {}
  ~SocketIoClient() { session_->Close(); }

  void On(const std::string& name, Handler handler) { handlers_.emplace_back(name, std::move(handler)); }
  void Connect() { session_->Connect(); }
  // Sends an event without arguments; queued until the session is open.
  void Emit(const std::string& name) { session_->Emit(name); }
  // Calls the handlers of received events. If a handler throws, the error is logged and the event's other
  // handlers are skipped.
  void Update();
  // Closes the session; no events are delivered afterwards.
  void Close();

 private:
  void Deliver(const SocketIoSession::Event& event);

  const std::shared_ptr<SocketIoSession> session_;
  std::vector<std::pair<std::string, Handler>> handlers_;
  bool closed_ = false;
};

}  // namespace net
