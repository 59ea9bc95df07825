// A connection to a game server over socket.io. For the main thread only.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "net/socketio/EventManager.h"
#include "net/socketio/SocketIoClient.h"

namespace pomeloGameClient {

class PomeloClient {
 public:
  // Starts connecting and logs errors. Update() calls `connected` when the session is open, or `failed` if it
  // ends before that. An invalid URL, or a disconnect() while connecting, calls `failed` immediately.
  explicit PomeloClient(const std::string& url, std::function<void()> connected = nullptr,
                        std::function<void()> failed = nullptr);
  // Closes the session without calling `connected` or `failed`.
  ~PomeloClient();
  PomeloClient(const PomeloClient&) = delete;
  PomeloClient& operator=(const PomeloClient&) = delete;

  // Sends a request; returns false if nothing was sent. Adds the field "timestamp" to the message, which must
  // not contain one. Null counts as an empty message. The callback runs at most once, and is released when no
  // answer can come any more.
  bool request(const std::string& route, engine::Json msg, EventManager::Callback action);
  void notify(const std::string& route, const engine::Json& msg);
  // Adds a handler for the pushes of a route.
  void On(const std::string& eventName, EventManager::Callback action);
  // Calls the handlers of received messages.
  void Update();
  void disconnect();
  // True until the session is open or has failed.
  bool IsOpening() const { return opening_->state == State::Opening; }

  // Completes a server's address to the URL of a socket.io session.
  static std::string checkUrl(const std::string& url);

 private:
  // Returns false if no answer will come, because the session has ended or the message could not be encoded.
  bool send(int32_t id, const std::string& route, const engine::Json& msg);

  enum class State { Opening, Open, Ended };
  // Calls `connected` or `failed` once, then releases both.
  struct Opening {
    void End(State next);
    State state = State::Opening;
    std::function<void()> connected, failed;
  };

  std::shared_ptr<net::SocketIoClient> socket_;
  // Shared with running handlers, which may destroy this client.
  std::shared_ptr<Opening> opening_ = std::make_shared<Opening>();
  std::shared_ptr<EventManager> eventManager_ = std::make_shared<EventManager>();
  int32_t reqId_ = 0;
};

}  // namespace pomeloGameClient
