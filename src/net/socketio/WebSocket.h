// A websocket client connection for text messages.
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>

namespace net {

class WebSocket {
 public:
  // All run on the socket thread.
  struct Handlers {
    std::function<void(std::string text)> message;
    // Once, whatever ended the connection or kept it from opening; also after Close().
    std::function<void(const std::string& reason)> closed;
  };

  // For connections made from now on.
  static inline std::chrono::milliseconds OpeningLimit{30'000};

  // For "ws://host[:port][/path]". Another form of address throws.
  WebSocket(const std::string& url, Handlers handlers);
  ~WebSocket();
  WebSocket(const WebSocket&) = delete;
  WebSocket& operator=(const WebSocket&) = delete;

  // Begins to connect. Unless SetSilenceLimit is called within `OpeningLimit`, the connection ends.
  void Open();
  // From any thread. Texts leave in the order of the calls.
  void Send(std::string text);
  // From any thread, also inside a handler; waits for nothing. Texts sent before still leave.
  void Close();
  // The owner has what it needs of the peer to begin. From then on the connection ends when the peer is
  // silent for so long; 0 is without end.
  void SetSilenceLimit(std::chrono::milliseconds limit);

 private:
  class Connection;
  std::shared_ptr<Connection> connection_;
};

}  // namespace net
