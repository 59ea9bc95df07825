// Random shapes and values. They are the same in every run, so that a failure can be repeated.
#pragma once

#include <cmath>

#include "collision/OBB.h"
#include "math/LQuaternion.h"

namespace Lockstep::Collision {

// Converts a number written in code to the nearest fixed-point value.
inline LFloat F(double value) {
  return LFloat::FromRaw(std::llround(value * 10000));
}

class Draws {
 public:
  explicit Draws(uint64_t seed) : state_(seed) {}
  // A multiple of 0.0001.
  LFloat Between(double low, double high) {
    state_ = state_ * 6364136223846793005u + 1442695040888963407u;
    const int64_t span = F(high - low)._val + 1;
    return F(low) + LFloat::FromRaw(static_cast<int64_t>((state_ >> 33) % static_cast<uint64_t>(span)));
  }
  LVector3 Point(double reach) {
    const LFloat x = Between(-reach, reach);
    const LFloat y = Between(-reach, reach);
    const LFloat z = Between(-reach, reach);
    return {x, y, z};
  }
  LAxis3D Axes() {
    const LVector3 angles = Point(180);
    const Math::LQuaternion turn = Math::LQuaternion::Euler(angles);
    return {turn * LVector3::right, turn * LVector3::up, turn * LVector3::forward};
  }
  OBB Box(double reach, double size) {
    const LVector3 centre = Point(reach);
    const LAxis3D axes = Axes();
    return {centre, axes, Point(size).abs() + LVector3(F(0.2), F(0.2), F(0.2))};
  }

 private:
  uint64_t state_;
};

}  // namespace Lockstep::Collision
