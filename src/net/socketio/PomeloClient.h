// A connection to a game server through socket.io. Everything is called and delivered on the main thread.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "net/socketio/EventManager.h"
#include "net/socketio/SocketIoClient.h"

namespace pomeloGameClient {

class PomeloClient {
 public:
  // Starts connecting; what goes wrong is logged. `connected` is called when the session has opened, `failed`
  // when it ended without having opened; both within Update(). An address that makes no sense fails at once,
  // as does a disconnect() while it opens.
  explicit PomeloClient(const std::string& url, std::function<void()> connected = nullptr,
                        std::function<void()> failed = nullptr);
  // Without a word to anybody.
  ~PomeloClient();
  PomeloClient(const PomeloClient&) = delete;
  PomeloClient& operator=(const PomeloClient&) = delete;

  // Adds the member "timestamp" to the message, which must not have one; a null message counts as empty.
  // The callback runs once at most, and is let go of as soon as no answer can come any more.
  // False when nothing was sent.
  bool request(const std::string& route, engine::Json msg, EventManager::Callback action);
  void notify(const std::string& route, const engine::Json& msg);
  // Adds a handler for the pushes of a route.
  void On(const std::string& eventName, EventManager::Callback action);
  // Delivers what has arrived.
  void Update();
  void disconnect();
  // Neither open yet nor given up.
  bool IsOpening() const { return opening_->state == State::Opening; }

  // The address of the session on a server.
  static std::string checkUrl(const std::string& url);

 private:
  // False when nobody will answer: the session has ended, or there was nothing to send but an empty text.
  bool send(int32_t id, const std::string& route, const engine::Json& msg);

  enum class State { Opening, Open, Ended };
  // Tells once how opening went, and lets go of both functions then.
  struct Opening {
    void End(State next);
    State state = State::Opening;
    std::function<void()> connected, failed;
  };

  std::shared_ptr<net::SocketIoClient> socket_;
  // Handlers hold these too, as one of them may end this client.
  std::shared_ptr<Opening> opening_ = std::make_shared<Opening>();
  std::shared_ptr<EventManager> eventManager_ = std::make_shared<EventManager>();
  int32_t reqId_ = 0;
};

}  // namespace pomeloGameClient
