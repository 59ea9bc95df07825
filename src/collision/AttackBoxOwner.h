// Who stands behind a collider, for the dump that explains why two clients differ. A component on the
// collider's object implements it.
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
  // The owner's object name and the state it is in; none while nobody owns the box.
  virtual std::optional<State> GetOwnerState() const = 0;
};

}  // namespace Lockstep::Collision
