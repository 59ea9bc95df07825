/*
 * Runs all connections and handlers on one thread, the one that runs `io_`. Public methods that
 * touch the maps pass their work to that thread and wait for it, so the maps need no lock. The
 * listeners report new connections and messages through the `Hub` methods, and a message goes to
 * the handler of its route.
 */
#include "tests/support/GameServer.h"

#include "engine/base/Log.h"
#include "tests/support/FrameRelay.h"

namespace game_server {

using engine::Json;

GameServer::GameServer(Options options) : options_(std::move(options)) {
  battles_ = std::make_unique<FrameRelay>(io_, options_.commands);
  handlers_ = battles_->GetRoutes();
  tcp_ = ListenTcp(*this);
  kcp_ = ListenKcp(*this);
  socketIo_ = ListenSocketIo(*this);
  // Comes last: until the thread runs, the routes and listeners can be set up without `Do`.
  thread_ = std::thread([this] { Run(); });
}

// An exception leaves `run()` but doesn't stop the context, so the loop goes on with the remaining
// work.
void GameServer::Run() {
  while (!io_.stopped()) {
    try {
      io_.run();
    } catch (const std::exception& error) {
      engine::Log::Error("Error in the game server: {0}", error.what());
    }
  }
}

GameServer::~GameServer() {
  io_.stop();
  // The thread uses the other members, so it must end before they are destroyed.
  thread_.join();
}

void GameServer::Handle(std::string route, Handler handler) {
  Do([&] { handlers_[std::move(route)] = std::move(handler); });
}

std::vector<int> GameServer::GetConnections() {
  std::vector<int> open;
  Do([&] {
    for (const auto& [number, client] : clients_) {
      if (Find(number)) open.push_back(number);
    }
  });
  return open;
}

void GameServer::SetLink(int connection, const LinkConditions& conditions) {
  Do([&] {
    // Kept also for a number that hasn't connected yet; `OnConnected` looks it up.
    links_[connection] = conditions;
    if (const auto client = Find(connection)) client->SetLink(conditions);
  });
}

void GameServer::SetLink(const LinkConditions& conditions) {
  Do([&] {
    options_.link = conditions;
    for (const auto& [number, client] : clients_) {
      if (const auto open = Find(number); open && !links_.contains(number)) open->SetLink(conditions);
    }
  });
}

// Gives null for a number that is unknown, gone or closed.
std::shared_ptr<Client> GameServer::Find(int connection) const {
  const auto found = clients_.find(connection);
  const auto client = found == clients_.end() ? nullptr : found->second.lock();
  return client && client->IsOpen() ? client : nullptr;
}

void GameServer::OnConnected(const std::shared_ptr<Client>& client) {
  std::erase_if(clients_, [](const auto& entry) { return entry.second.expired(); });
  clients_[client->number] = client;
  const auto own = links_.find(client->number);
  client->SetLink(own == links_.end() ? options_.link : own->second);
}

void GameServer::OnMessage(Client& client, uint32_t id, const std::string& route, const Json& body) {
  const auto found = handlers_.find(route);
  Json answer = Json::Object({{"code", 404}});
  try {
    // A copy, as it may replace itself.
    if (found != handlers_.end()) answer = Handler(found->second)(client, body);
  } catch (const std::exception& error) {
    engine::Log::Error("Connection {0}, {1}: {2}", client.number, route, error.what());
    answer = Json::Object({{"code", 500}});
  }
  // An `id` of 0 gets no response, even after an error.
  if (id != 0 && !answer.IsNull()) client.Respond(id, route, answer);
}

}  // namespace game_server
