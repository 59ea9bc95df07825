// Where players are born in a battle: its children are the places.
#pragma once

#include "battle/fighters/Player.h"

namespace battle {

class RoomPlayerPlacer final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<RoomPlayerPlacer>& type);

  int32_t limitedFaction = 0;    // whom it serves; 0 for all
  bool randomBornPoint = false;  // who is revived gets any free place

  struct BornPose {
    LVector3 position;
    LVector3 forward;
  };
  // Places the player; none when it doesn't serve it.
  std::optional<BornPose> Execute(Player& player) const;
  // A place where no other player stands. It draws even when there is none.
  std::optional<BornPose> RandomBornPoint(int32_t playerID) const;

 private:
  static bool CheckCollisonPlayer(const VTColliderProxy& place, int32_t playerID);
};

}  // namespace battle
