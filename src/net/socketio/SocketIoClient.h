// A socket.io client over a websocket, for servers that speak version 4 of the engine protocol. It answers
// the server's pings by itself; everything else is delivered inside Update(). For one thread.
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
  // Gets the event's name and its first argument, null when it has none. Besides the server's events there
  // are "open", "error" (with a text) and "close" (with the reason; once, also when opening failed).
  using Handler = std::function<void(const std::string& name, const engine::Json& data)>;

  // The address of the session, query included. A malformed one throws.
  explicit SocketIoClient(const std::string& url) : session_(SocketIoSession::Create(url)) {}
  ~SocketIoClient() { session_->Close(); }

  void On(const std::string& name, Handler handler) { handlers_.emplace_back(name, std::move(handler)); }
  void Connect() { session_->Connect(); }
  // Sends an event that is nothing but its name; while the session is not open yet it waits.
  void Emit(const std::string& name) { session_->Emit(name); }
  // Calls the handlers of what has arrived. One that throws ends only its own event.
  void Update();
  // Nothing is delivered afterwards.
  void Close();

 private:
  void Deliver(const SocketIoSession::Event& event);

  const std::shared_ptr<SocketIoSession> session_;
  std::vector<std::pair<std::string, Handler>> handlers_;
  bool closed_ = false;
};

}  // namespace net
