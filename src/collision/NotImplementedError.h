// Two kinds of shapes that no test exists for were tested against each other.
#pragma once

#include <stdexcept>

namespace Lockstep::Collision {

class NotImplementedError : public std::logic_error {
 public:
  using std::logic_error::logic_error;
};

}  // namespace Lockstep::Collision
