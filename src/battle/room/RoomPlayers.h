// The players' coming and going in a battle: where each is born and revived, what a change into something
// else leaves of it, and whom this device's camera follows meanwhile.
#pragma once

#include "battle/room/RoomPlayerPlacer.h"
#include "battle/room/RoomRegistry.h"
#include "battle/room/SavedPlayers.h"
#include "battle/room/StatusData.h"

namespace battle {

class RoomPlayers {
 public:
  // Both belong to the room, too.
  RoomPlayers(const RoomRegistry& registry, const StatusData& status)
      : registry_(registry), status_(status) {}

  // Those of the configuration that is played.
  void SetPlacers(Refs<RoomPlayerPlacer> placers) { roomPlayerPlacers_ = std::move(placers); }
  // Only once: whoever comes back stays where it is.
  void PlacePlayer(Player& player);
  void RelivePlayer(int32_t playerID);
  void ReliveAllPlayers();
  void OnPlayerDead(const Player& player) const;
  void OnPlayerRelive(int32_t playerID);

  void SavePlayerState(int32_t playerID);
  void ResetPlayerState(int32_t playerID);

  // What players send while they charge an attack.
  void BeginCharge(int32_t playerID) const;
  void TurnCharge(int32_t playerID, const engine::Json& direction) const;

 private:
  const RoomRegistry& registry_;
  const StatusData& status_;
  Refs<RoomPlayerPlacer> roomPlayerPlacers_;
  std::map<int32_t, RoomPlayerPlacer::BornPose> playersBorn_;
  SavedPlayers savePlayers_;
};

}  // namespace battle
