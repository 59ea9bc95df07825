// A websocket client connection for text messages.
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>

namespace net {

class WebSocket {
 public:
  // All handlers run on the socket thread.
  struct Handlers {
    std::function<void(std::string text)> message;
    // Called once when the connection has ended or could not be opened, also after Close().
    std::function<void(const std::string& reason)> closed;
  };

  // Time limit for connecting and establishing a session. Changes apply to new connections.
  static inline std::chrono::milliseconds OpeningLimit{30'000};

  // `url` is "ws://host[:port][/path]"; throws for any other form.
  WebSocket(const std::string& url, Handlers handlers);
  ~WebSocket();
  WebSocket(const WebSocket&) = delete;
  WebSocket& operator=(const WebSocket&) = delete;

  // Starts connecting. Call SetSilenceLimit within `OpeningLimit`, or the connection ends.
  void Open();
  // Thread-safe. Texts are sent in the order of the calls.
  void Send(std::string text);
  // Thread-safe and non-blocking; may be called inside a handler. Texts queued before are still sent.
  void Close();
  // Call this when the session is established. From then on the connection ends when the server is silent for
  // `limit`; 0 means no limit.
  void SetSilenceLimit(std::chrono::milliseconds limit);

 private:
  class Connection;
  std::shared_ptr<Connection> connection_;
};

}  // namespace net
