// How food, weapons and loot fly to whoever takes them: faster and faster, each to another height.
#pragma once

#include "math/LVector3.h"

namespace battle {

using Lockstep::Math::LFloat;
using Lockstep::Math::LVector3;

class Player;

class PickupFlight {
 public:
  // With two draws of the simulation.
  void Begin();
  // One tick's way.
  LVector3 Step(const LVector3& from, const Player& target);
  // Picked from any height.
  bool HasArrived(const LVector3& at, const Player& target) const;

 private:
  LVector3 heightOffset_;  // of the place on the picker where it arrives
  LFloat sqrPickingThreshold_;
  LFloat moveTime_;
};

}  // namespace battle
