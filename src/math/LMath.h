// The simulation's mathematical functions: LScalarMath, and functions for vectors.
#pragma once

#include "math/LVector3.h"

namespace Lockstep::Math {

struct LMath : LScalarMath {
  using LScalarMath::Lerp;

  // Radians between two unit vectors.
  static LFloat AngleInt(const LVector3& lhs, const LVector3& rhs) { return Acos(Dot(lhs, rhs)); }

  // Truncates the offset from `a` to 32 bits, unlike LVector3::Lerp.
  static constexpr LVector2 Lerp(LVector2 a, LVector2 b, LFloat f) { return LVector2::Lerp(a, b, f); }
  static constexpr LVector3 Lerp(const LVector3& a, const LVector3& b, LFloat f) {
    return {Lerp(a.x, b.x, f), Lerp(a.y, b.y, f), Lerp(a.z, b.z, f)};
  }
  // Moves by the distance `dt` at most.
  static constexpr LVector3 MoveTowards(const LVector3& from, const LVector3& to, LFloat dt) {
    LVector3 way = to - from;
    return dt * dt >= way.sqrMagnitude() ? to : from + way.Normalize(dt);
  }

  static constexpr LFloat Dot(LVector2 u, LVector2 v) { return LVector2::Dot(u, v); }
  static constexpr LFloat Dot2D(LVector2 u, LVector2 v) { return LVector2::Dot(u, v); }
  static constexpr LFloat Dot(const LVector3& lhs, const LVector3& rhs) { return LVector3::Dot(lhs, rhs); }
  static constexpr LVector3 Cross(const LVector3& lhs, const LVector3& rhs) {
    return LVector3::Cross(lhs, rhs);
  }
  static constexpr LFloat Cross2D(LVector2 u, LVector2 v) { return LVector2::Cross(u, v); }

  // Transforms `point` from the frame with these axes and the origin `trans`.
  static constexpr LVector3 Transform(const LVector3& point, const LVector3& axisX, const LVector3& axisY,
                                      const LVector3& axisZ, const LVector3& trans) {
    return trans + Combine(point, axisX, axisY, axisZ);
  }
  // Scales all axes by scale.x, and truncates the rotated point to 32 bits.
  static constexpr LVector3 Transform(const LVector3& point, const LVector3& axisX, const LVector3& axisY,
                                      const LVector3& axisZ, const LVector3& trans, const LVector3& scale) {
    const LVector3 scaled{scale.x * point.x, scale.x * point.y, scale.x * point.z};
    const LVector3 turned = Combine(scaled, axisX, axisY, axisZ);
    return trans + LVector3(Narrow(turned.x), Narrow(turned.y), Narrow(turned.z));
  }
  // Uses the frame that looks along `forward`, with the world's up axis.
  static constexpr LVector3 Transform(const LVector3& point, const LVector3& forward, const LVector3& trans) {
    return Transform(point, Cross(LVector3::up, forward), LVector3::up, forward, trans);
  }
  static constexpr LVector3 Transform(const LVector3& point, const LVector3& forward, const LVector3& trans,
                                      const LVector3& scale) {
    return Transform(point, Cross(LVector3::up, forward), LVector3::up, forward, trans, scale);
  }

 private:
  static constexpr LVector3 Combine(const LVector3& p, const LVector3& a, const LVector3& b,
                                    const LVector3& c) {
    return {Rescale(RawProduct(p.x, a.x) + RawProduct(p.y, b.x) + RawProduct(p.z, c.x)),
            Rescale(RawProduct(p.x, a.y) + RawProduct(p.y, b.y) + RawProduct(p.z, c.y)),
            Rescale(RawProduct(p.x, a.z) + RawProduct(p.y, b.z) + RawProduct(p.z, c.z))};
  }
};

}  // namespace Lockstep::Math
