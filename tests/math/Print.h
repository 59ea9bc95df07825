// Makes simulation values readable when a test fails.
#pragma once

#include <ostream>

#include "math/LVector3.h"

namespace Lockstep::Math {

inline void PrintTo(LFloat value, std::ostream* out) {
  *out << "raw " << value._val;
}
inline void PrintTo(const LVector3& v, std::ostream* out) {
  *out << "raw (" << v.x._val << ", " << v.y._val << ", " << v.z._val << ")";
}

}  // namespace Lockstep::Math
