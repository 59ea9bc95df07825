// The connection of a socket.io client: speaks the protocol over a websocket, on the socket thread, and keeps
// what arrives until it is fetched.
#pragma once

#include <deque>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "net/socketio/WebSocket.h"

namespace net {

class SocketIoSession : public std::enable_shared_from_this<SocketIoSession> {
 public:
  // An event of the server, with its first argument, or one of the session itself: "open", "error" with a
  // text and "close" with the reason, once, also when opening failed.
  struct Event {
    std::string name;
    engine::Json data;
    size_t size = 0;  // of what it keeps in memory, roughly
  };

  // A malformed address throws.
  static std::shared_ptr<SocketIoSession> Create(const std::string& url);

  // These may be called from any thread and wait for nothing.
  void Connect() { socket_->Open(); }
  void Emit(const std::string& name);
  void Close() { socket_->Close(); }
  // Those that came first; there may be more.
  std::vector<Event> TakeEvents();

 private:
  SocketIoSession() = default;

  // On the socket thread.
  void OnText(const std::string& text);
  void OnOpenPacket(const std::string& text);
  void OnSocketIoPacket(std::string_view packet);
  void OnConnected();
  void OnEvent(std::string_view packet);

  void Queue(std::string name, engine::Json data, size_t size = 0);

  std::unique_ptr<WebSocket> socket_;
  std::chrono::milliseconds silenceLimit_{0};  // once the session is open; for the socket thread
  std::mutex lock_;                            // guards the rest
  bool connected_ = false;
  std::vector<std::string> early_;
  std::deque<Event> arrived_;
  size_t arrivedBytes_ = 0;
};

}  // namespace net
