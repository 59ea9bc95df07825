// Thrown for a test of two shapes that has no implementation.
#pragma once

#include <stdexcept>

namespace Lockstep::Collision {

class NotImplementedError : public std::logic_error {
 public:
  using std::logic_error::logic_error;
};

}  // namespace Lockstep::Collision
