// The flight of food, weapons and loot to the player who takes them. The item gets faster and aims at a
// random height above the player's position.
#pragma once

#include "math/LVector3.h"

namespace battle {

using Lockstep::Math::LFloat;
using Lockstep::Math::LVector3;

class Player;

class PickupFlight {
 public:
  // Draws two of the simulation's random numbers.
  void Begin();
  // The movement of one tick.
  LVector3 Step(const LVector3& from, const Player& target);
  // Ignores the height.
  bool HasArrived(const LVector3& at, const Player& target) const;

 private:
  LVector3 heightOffset_;  // from the picker's position to the place of arrival
  LFloat sqrPickingThreshold_;
  LFloat moveTime_;
};

}  // namespace battle
