// Places players at the start of a battle. Each child object is one birthplace.
#pragma once

#include "battle/fighters/Player.h"
#include "core/ReadByTicks.h"

namespace battle {

class RoomPlayerPlacer final : public engine::Component, public core::ReadByTicks {
 public:
  static void Describe(engine::TypeBuilder<RoomPlayerPlacer>& type);

  int32_t limitedFaction = 0;    // only for players of this faction; 0 for all
  bool randomBornPoint = false;  // revived players get any free place

  struct BornPose {
    LVector3 position;
    LVector3 forward;
  };
  bool Serves(const Player& player) const {
    return limitedFaction == 0 || limitedFaction == player.faction();
  }
  // Moves the player to its birthplace and returns that place. Does nothing and returns null if
  // `limitedFaction` excludes the player.
  std::optional<BornPose> Execute(Player& player) const;
  // A random place where no other player stands, or null. Always draws one random number.
  std::optional<BornPose> RandomBornPoint(int32_t playerID) const;

 private:
  static bool CheckCollisonPlayer(const VTColliderProxy& place, int32_t playerID);
};

}  // namespace battle
