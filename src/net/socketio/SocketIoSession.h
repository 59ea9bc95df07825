// Runs the socket.io protocol over a websocket on the socket thread, and queues events until TakeEvents.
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
  // An event of the server with its first argument, or an event of the session itself: "open", "error" with
  // an error text, or "close" with the reason. "close" comes once, also if connecting failed.
  struct Event {
    std::string name;
    engine::Json data;
    size_t size = 0;  // approximate memory use in bytes
  };

  // Throws for a malformed URL.
  static std::shared_ptr<SocketIoSession> Create(const std::string& url);

  // The following three functions are thread-safe and don't block.
  void Connect() { socket_->Open(); }
  void Emit(const std::string& name);
  void Close() { socket_->Close(); }
  // Returns the oldest events; more may remain.
  std::vector<Event> TakeEvents();

 private:
  SocketIoSession() = default;

  // Called on the socket thread.
  void OnText(const std::string& text);
  void OnOpenPacket(const std::string& text);
  void OnSocketIoPacket(std::string_view packet);
  void OnConnected();
  void OnEvent(std::string_view packet);

  void Queue(std::string name, engine::Json data, size_t size = 0);

  std::unique_ptr<WebSocket> socket_;
  std::chrono::milliseconds silenceLimit_{0};  // for an open session; used only on the socket thread
  std::mutex mutex_;                           // guards the members below
  bool connected_ = false;
  std::vector<std::string> early_;
  std::deque<Event> arrived_;
  size_t arrivedBytes_ = 0;
};

}  // namespace net
