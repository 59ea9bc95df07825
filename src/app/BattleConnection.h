// The lockstep loop's view of the connection manager's replication client.
#pragma once

#include "lockstep/loop/ReplicatorConnection.h"
#include "net/PomeloClientManager.h"

namespace app {

// Gives the lockstep loop each replication client that the manager gets from now on. Both outlive the battle.
void ConnectBattles(net::PomeloClientManager& manager);

class BattleConnection final : public battle::ReplicatorConnection {
 public:
  // For the client that the manager has now.
  explicit BattleConnection(net::PomeloClientManager& manager);

  int32_t GetClientGuid() const override { return clientGuid_; }
  bool SimulatesLag() const override { return client_->simulatedLag > 0; }

  // A request that fails calls nobody: the loop asks again when it has waited for long enough.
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
