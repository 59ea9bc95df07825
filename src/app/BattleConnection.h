// Connects the lockstep loop to the battle server, which orders the players' inputs into frames.
#pragma once

#include "lockstep/loop/ReplicatorConnection.h"
#include "net/PomeloClientManager.h"

namespace app {

// Gives the lockstep loop each new connection of the manager to the battle server. Loop and manager must
// outlive all battles.
void ConnectBattles(net::PomeloClientManager& manager);

class BattleConnection final : public battle::ReplicatorConnection {
 public:
  // Uses the manager's current connection to the battle server.
  explicit BattleConnection(net::PomeloClientManager& manager);

  int32_t GetClientGuid() const override { return clientGuid_; }
  bool SimulatesLag() const override { return client_->simulatedLag > 0; }

  // If a request fails, RequestRaw never calls its handler. The lockstep loop repeats it after a time-out.
  void Notify(const char* route, const engine::Json& body) override;
  void RequestRaw(const char* route, const engine::Json& body, TimedHandler handler) override;
  uint32_t RegisterNetEventRaw(const char* eventName, Handler handler) override;
  void UnregisterNetEvent(const char* eventName, uint32_t callbackID) override;

 private:
  const engine::Ref<net::PomeloClientManager> manager_;
  const net::PomeloClientManager::Client client_;
  const int32_t clientGuid_;
};

}  // namespace app
