// Battles: each player's inputs go into the next frame, and every 50 ms a frame goes to everybody. Clients
// that were away fetch what they missed.
#pragma once

#include "tests/support/Client.h"

namespace game_server {

class Battles {
 public:
  explicit Battles(boost::asio::io_context& io) : io_(io) {}
  ~Battles();

  // Besides the routes that a battle uses there is "replicator.replicationHandler.enter" with
  //   {"battle": any text, "players": how many it waits for}
  // which is answered with the client's "clientGuid". With that as a member, a client that was away comes
  // back on another connection.
  std::map<std::string, Handler> GetRoutes();

 private:
  class Battle;
  engine::Json Enter(Client& client, const engine::Json& body);
  Battle& Find(const engine::Json& clientGuid) const;

  boost::asio::io_context& io_;
  std::map<std::string, std::shared_ptr<Battle>> battles_;
  int32_t lastGuid_ = 0;
};

}  // namespace game_server
