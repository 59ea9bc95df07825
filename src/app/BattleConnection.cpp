/*
 * Passes messages between the lockstep loop and one client of the network manager. ConnectBattles
 * listens for changes of that client and gives the loop a new BattleConnection, or null when there
 * is no client. A connection keeps the client and GUID from its creation, so a later change needs
 * a new object.
 */
#include "app/BattleConnection.h"

#include "lockstep/loop/LockstepManager.h"

namespace app {

using battle::LockstepManager;
using engine::Json;

void ConnectBattles(net::PomeloClientManager& manager) {
  manager.replicatorChanged.Add([&manager] {
    if (!LockstepManager::Instance) return;
    LockstepManager::Instance->SetReplicator(
        manager.GetReplicatorClient() ? std::make_shared<BattleConnection>(manager) : nullptr);
  });
}

BattleConnection::BattleConnection(net::PomeloClientManager& manager)
    : manager_(&manager), client_(manager.GetReplicatorClient()), clientGuid_(manager.GetClientGuid()) {}

void BattleConnection::Notify(const char* route, const Json& body) {
  manager_->Notify(client_, route, body);
}

void BattleConnection::RequestRaw(const char* route, const Json& body, TimedHandler handler) {
  manager_->RequestRaw(client_, route, body,
                       [handler = std::move(handler)](const Json& answer, int32_t elapsedMs) {
                         // A null answer means that the request failed.
                         if (!answer.IsNull()) handler(answer, elapsedMs);
                       });
}

uint32_t BattleConnection::RegisterNetEventRaw(const char* eventName, Handler handler) {
  return static_cast<uint32_t>(manager_->RegisterNetEventRaw(
      client_, eventName, [handler = std::move(handler)](const Json& push, int32_t) { handler(push); }));
}

void BattleConnection::UnregisterNetEvent(const char* eventName, uint32_t callbackID) {
  // The Ref may be empty by the time the loop unregisters its events.
  if (manager_) manager_->UnregisterNetEvent(client_, eventName, static_cast<int32_t>(callbackID));
}

}  // namespace app
