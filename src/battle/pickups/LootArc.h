// How food, weapons and loot fall out: in an arc, and some bounce.
#pragma once

#include "battle/data/GameGlobalSettings.h"

namespace battle {

class LootArc {
 public:
  static const GameGlobalSettings::RewardOptions& GetOptions();

  // With two draws of the simulation.
  void Begin();
  // One tick's way in the item's own space.
  LVector3 Step();
  // Off the ground again, slower.
  void Bounce();
  bool IsOver() const { return vSpeed_ <= GetOptions().dropArgs.stopSpeedV; }

 private:
  LFloat hSpeed_;
  LFloat vSpeed_;  // after the last bounce
  LFloat moveTime_;
  bool barelyLeft_ = false;  // the ground, after the bounce before
};

}  // namespace battle
