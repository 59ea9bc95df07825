// The path by which food, weapons and loot fall to the ground: an arc, followed by bounces.
#pragma once

#include "battle/data/GameGlobalSettings.h"
#include "math/LVector3.h"

namespace battle {

using Lockstep::Math::LVector3;

class LootArc {
 public:
  static const GameGlobalSettings::RewardOptions& GetOptions();

  // Draws two of the simulation's random numbers.
  void Begin();
  // The movement of one tick, in the item's local coordinates.
  LVector3 Step();
  // Starts the next arc from the ground, slower.
  void Bounce();
  bool IsOver() const { return vSpeed_ <= GetOptions().dropArgs.stopSpeedV; }

 private:
  LFloat hSpeed_;
  LFloat vSpeed_;  // vertical speed at the start of this arc
  LFloat moveTime_;
  bool barelyLeft_ = false;  // the last bounce ended within one tick
};

}  // namespace battle
