// Properties of a player that state machines and cooldowns read. The player's component implements it.
#pragma once

#include "engine/TypeBuilder.h"
#include "math/LFloat.h"

namespace battle {

class PlayerTraits {
 public:
  static void Describe(engine::TypeBuilder<PlayerTraits>&) {}
  virtual ~PlayerTraits() = default;

  // True for robots. Their AI enters the first state; for others the state machine does.
  virtual bool IsRobot() const = 0;
  // Part of the cooldown time to subtract (0..1), and the increase of cooldown speed.
  virtual Lockstep::Math::LFloat cdTimeBonus() const = 0;
  virtual Lockstep::Math::LFloat skillCDRecEnh() const = 0;
};

}  // namespace battle
