// What the state machines and cooldowns ask of a player. The player's component implements it.
#pragma once

#include "engine/TypeBuilder.h"
#include "math/LFloat.h"

namespace battle {

class PlayerTraits {
 public:
  static void Describe(engine::TypeBuilder<PlayerTraits>&) {}
  virtual ~PlayerTraits() = default;

  // Its driver chooses the first state.
  virtual bool IsRobot() const = 0;
  // Part of a cooldown that it is spared, and by how much faster cooldowns run.
  virtual Lockstep::Math::LFloat cdTimeBonus() const = 0;
  virtual Lockstep::Math::LFloat skillCDRecEnh() const = 0;
};

}  // namespace battle
