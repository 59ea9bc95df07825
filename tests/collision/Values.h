// Short ways to write simulation values in tests, readable when a test fails, and a plain double twin of them
// for checking geometry independently.
#pragma once

#include <array>
#include <cmath>
#include <cstdint>
#include <ostream>

#include "collision/OBB.h"
#include "math/LQuaternion.h"

namespace Lockstep::Math {

inline void PrintTo(LFloat value, std::ostream* out) {
  *out << "raw " << value._val;
}
inline void PrintTo(const LVector3& v, std::ostream* out) {
  *out << "raw (" << v.x._val << ", " << v.y._val << ", " << v.z._val << ")";
}

}  // namespace Lockstep::Math

namespace Lockstep::Collision {

inline LFloat F(double value) {
  return LFloat::FromRaw(std::llround(value * 10000));
}
inline LFloat Raw(int64_t raw) {
  return LFloat::FromRaw(raw);
}
inline LVector3 V(double x, double y, double z) {
  return {F(x), F(y), F(z)};
}
inline LVector3 RawV(int64_t x, int64_t y, int64_t z) {
  return LVector3::FromRaw(x, y, z);
}

// Always the same values, so that a failure shows again.
class Draws {
 public:
  explicit Draws(uint64_t seed) : state_(seed) {}
  // A multiple of 0.0001.
  LFloat Between(double low, double high) {
    state_ = state_ * 6364136223846793005u + 1442695040888963407u;
    const int64_t span = F(high - low)._val + 1;
    return F(low) + Raw(static_cast<int64_t>((state_ >> 33) % static_cast<uint64_t>(span)));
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
    return {centre, axes, Point(size).abs() + V(0.2, 0.2, 0.2)};
  }

 private:
  uint64_t state_;
};

using Real3 = std::array<double, 3>;

inline double Real(LFloat value) {
  return static_cast<double>(value._val) / 10000;
}
inline Real3 Real(const LVector3& v) {
  return {Real(v.x), Real(v.y), Real(v.z)};
}
inline Real3 operator+(const Real3& a, const Real3& b) {
  return {a[0] + b[0], a[1] + b[1], a[2] + b[2]};
}
inline Real3 operator*(const Real3& a, double s) {
  return {a[0] * s, a[1] * s, a[2] * s};
}
inline Real3 operator-(const Real3& a, const Real3& b) {
  return a + b * -1;
}
inline double Dot(const Real3& a, const Real3& b) {
  return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
}
inline double Length(const Real3& a) {
  return std::sqrt(Dot(a, a));
}
inline Real3 Cross(const Real3& a, const Real3& b) {
  return {a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]};
}

// How far a point lies outside a box; 0 inside.
inline double DistanceToBox(const Real3& point, const OBB& box) {
  const Real3 w = point - Real(box.c);
  double sq = 0;
  for (int32_t i = 0; i < 3; ++i) {
    const double out = std::abs(Dot(w, Real(box.u[i]))) - Real(box.e[i]);
    if (out > 0) sq += out * out;
  }
  return std::sqrt(sq);
}

}  // namespace Lockstep::Collision
