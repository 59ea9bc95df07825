// Places and revives players, restores their state after a change such as into a mount, and switches the
// camera when one dies or is revived.
#pragma once

#include "battle/room/RoomPlayerPlacer.h"
#include "battle/room/RoomRegistry.h"
#include "battle/room/SavedPlayers.h"
#include "battle/room/StatusData.h"

namespace battle {

class RoomPlayers {
 public:
  // Both must outlive this object.
  RoomPlayers(const RoomRegistry& registry, const StatusData& status)
      : registry_(registry), status_(status) {}

  // Takes the placers of the active battle configuration, a child of `Room::battleConfigRoot`.
  void SetPlacers(RefList<RoomPlayerPlacer> placers) { roomPlayerPlacers_ = std::move(placers); }
  // Does nothing for a player placed before: after a reconnect it stays where it is.
  void PlacePlayer(Player& player);
  void RelivePlayer(int32_t playerID);
  void ReliveAllPlayers();
  void OnPlayerDead(const Player& player) const;
  void OnPlayerRelive(int32_t playerID);

  void SavePlayerState(int32_t playerID);
  void ResetPlayerState(int32_t playerID);

  // Messages that players send while they charge an attack.
  void BeginCharge(int32_t playerID) const;
  void TurnCharge(int32_t playerID, const engine::Json& direction) const;

 private:
  const RoomRegistry& registry_;
  const StatusData& status_;
  RefList<RoomPlayerPlacer> roomPlayerPlacers_;
  std::map<int32_t, RoomPlayerPlacer::BornPose> playersBorn_;
  SavedPlayers savePlayers_;
};

}  // namespace battle
