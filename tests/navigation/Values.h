// Short functions for positions in tests, which are readable when a test fails.
#pragma once

#include "tests/math/Print.h"

namespace navigation {

inline Lockstep::Math::LFloat F(double value) {
  return value;
}
inline Lockstep::Math::LVector3 V(double x, double y, double z) {
  return {F(x), F(y), F(z)};
}

}  // namespace navigation
