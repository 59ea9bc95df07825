// Names the owner of a collider in desync dumps. A component on the collider's object implements it.
#pragma once

#include <optional>
#include <string>

#include "engine/TypeBuilder.h"

namespace Lockstep::Collision {

class AttackBoxOwner {
 public:
  struct State {
    std::string owner;
    std::string className;
    std::string name;
  };

  static void Describe(engine::TypeBuilder<AttackBoxOwner>&) {}
  virtual ~AttackBoxOwner() = default;
  // Name and current state of the owning object; nullopt without an owner.
  virtual std::optional<State> GetOwnerState() const = 0;
};

}  // namespace Lockstep::Collision
