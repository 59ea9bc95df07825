// Collects the inputs of a battle's players, and sends them to all clients as one frame every 50 ms. A client
// can send only as one player.
// Clients that were away request the frames that they missed.
#pragma once

#include "tests/support/Client.h"

namespace game_server {

class FrameRelay {
 public:
  // `commands` is what may appear at the command points of a stage, by command.
  FrameRelay(boost::asio::io_context& io, engine::Json commands) : io_(io), commands_(std::move(commands)) {}
  ~FrameRelay();

  // Besides the routes that a battle uses there is "replicator.replicationHandler.enter" with
  //   {"battle": any text, "players": how many it waits for}
  // which is answered with the client's "clientGuid". With that as a member, a client that was away comes
  // back on another connection; it is answered with the code 404 when the battle is gone. With a "clientGuid"
  // of 0, a client enters a battle of that name that has not begun yet; without any, a new one is opened.
  std::map<std::string, Handler> GetRoutes();

 private:
  class Battle;
  engine::Json Enter(Client& client, const engine::Json& body);
  engine::Json AnswerCommand(const engine::Json& body);
  Battle& Find(const engine::Json& clientGuid) const;

  boost::asio::io_context& io_;
  std::multimap<std::string, std::shared_ptr<Battle>> battles_;  // by name
  const engine::Json commands_;
  int32_t lastGuid_ = 0;
  int32_t lastThing_ = 10000;
};

}  // namespace game_server
