// Short functions for simulation values in tests. Values are readable when a test fails. `Real3` repeats
// the calculations with doubles, to check geometry independently.
#pragma once

#include <array>
#include <cstdint>

#include "tests/collision/Draws.h"
#include "tests/math/Print.h"

namespace Lockstep::Collision {

inline LFloat Raw(int64_t raw) {
  return LFloat::FromRaw(raw);
}
inline LVector3 V(double x, double y, double z) {
  return {F(x), F(y), F(z)};
}
inline LVector3 RawV(int64_t x, int64_t y, int64_t z) {
  return LVector3::FromRaw(x, y, z);
}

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

// Returns the distance between a point and a box; 0 if the point is inside.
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
