// A rotation in the simulation: x, y, z and the scalar part w, with length 1. Angles are in degrees unless a
// name or comment says radians. lhs * rhs applies rhs first.
#pragma once

#include "math/LMath.h"
#include "math/LMatrix33.h"

namespace Lockstep::Math {

struct LQuaternion {
  static const LQuaternion identity;

  LFloat x, y, z, w;

  constexpr LQuaternion() = default;
  constexpr LQuaternion(LFloat pX, LFloat pY, LFloat pZ, LFloat pW) : x(pX), y(pY), z(pZ), w(pW) {}
  constexpr void Set(LFloat newX, LFloat newY, LFloat newZ, LFloat newW) { *this = {newX, newY, newZ, newW}; }

  constexpr LFloat& operator[](int32_t index) {
    if (index == 0) return x;
    if (index == 1) return y;
    if (index == 2) return z;
    if (index == 3) return w;
    throw std::out_of_range("Invalid LQuaternion index!");
  }
  constexpr LFloat operator[](int32_t index) const { return LQuaternion(*this)[index]; }

  friend constexpr bool operator==(const LQuaternion&, const LQuaternion&) = default;
  friend constexpr LQuaternion operator*(const LQuaternion& l, const LQuaternion& r) {
    return {l.w * r.x + l.x * r.w + l.y * r.z - l.z * r.y, l.w * r.y + l.y * r.w + l.z * r.x - l.x * r.z,
            l.w * r.z + l.z * r.w + l.x * r.y - l.y * r.x, l.w * r.w - l.x * r.x - l.y * r.y - l.z * r.z};
  }
  // Rounds each product, while the matrix product rounds only their sum.
  friend constexpr LVector3 operator*(const LQuaternion& rotation, const LVector3& p) {
    const LMatrix33 m = QuaternionToMatrix(rotation);
    return {p.x * m.m00 + p.y * m.m01 + p.z * m.m02, p.x * m.m10 + p.y * m.m11 + p.z * m.m12,
            p.x * m.m20 + p.y * m.m21 + p.z * m.m22};
  }

  static constexpr LFloat Dot(const LQuaternion& a, const LQuaternion& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
  }
  // The rotation must have length 1.
  static constexpr LQuaternion Inverse(const LQuaternion& rotation) {
    return {-rotation.x, -rotation.y, -rotation.z, rotation.w};
  }
  void Normalize() {
    const LFloat k = 1 / LMath::Sqrt(Dot(*this, *this));
    *this = {x * k, y * k, z * k, w * k};
  }

  static LFloat Angle(const LQuaternion& a, const LQuaternion& b);
  static LQuaternion AngleAxis(LFloat angle, const LVector3& axis);
  // Rotates about z first, then x, then y.
  static LQuaternion Euler(LFloat x, LFloat y, LFloat z);
  static LQuaternion Euler(const LVector3& euler) { return Euler(euler.x, euler.y, euler.z); }
  // Angles from 0 to 360.
  LVector3 eulerAngles() const;
  void eulerAngles(const LVector3& value) { *this = Euler(value); }
  void ToAngleAxis(LFloat& angle, LVector3& axis) const;

  static LQuaternion LookRotation(const LVector3& forward, const LVector3& upwards = LVector3::up);
  static LQuaternion LookAt(const LVector3& pos, const LVector3& target) {
    return LookRotation(target - pos);
  }
  void SetLookRotation(const LVector3& view, const LVector3& up = LVector3::up) {
    *this = LookRotation(view, up);
  }

  // Lerp and Slerp clamp `t` to 0 and 1; the Unclamped functions extrapolate.
  static LQuaternion Lerp(const LQuaternion& a, const LQuaternion& b, LFloat t);
  static LQuaternion Slerp(const LQuaternion& a, const LQuaternion& b, LFloat t);
  static LQuaternion LerpUnclamped(const LQuaternion& a, const LQuaternion& b, LFloat t);
  static LQuaternion SlerpUnclamped(const LQuaternion& q1, const LQuaternion& q2, LFloat t);
  static LQuaternion RotateTowards(const LQuaternion& from, const LQuaternion& to, LFloat maxDegreesDelta);

  // Not implemented; both throw.
  [[noreturn]] static LQuaternion FromToRotation(const LVector3& fromDirection, const LVector3& toDirection);
  [[noreturn]] void SetFromToRotation(const LVector3& fromDirection, const LVector3& toDirection);

  static constexpr LMatrix33 QuaternionToMatrix(const LQuaternion& q) {
    const LFloat x2 = q.x * 2, y2 = q.y * 2, z2 = q.z * 2, w2 = q.w * 2;
    const LFloat xx = x2 * q.x, yy = y2 * q.y, zz = q.z * z2;
    const LFloat xy = x2 * q.y, xz = q.x * z2, yz = q.y * z2;
    const LFloat wx = w2 * q.x, wy = w2 * q.y, wz = q.w * z2;
    return {{LFloat::one - yy - zz, xy + wz, xz - wy},
            {xy - wz, LFloat::one - xx - zz, yz + wx},
            {xz + wy, yz - wx, LFloat::one - xx - yy}};
  }
  // Returns angles in radians, from 0 to 2 pi.
  static LVector3 MatrixToEuler(const LMatrix33& m);
  // The columns are the right, up and forward axes of the view.
  static LMatrix33 LookRotationToMatrix(const LVector3& viewVec, const LVector3& upVec);
  static LQuaternion MatrixToQuaternion(const LMatrix33& m);

  constexpr int32_t GetHashCode() const {
    return x.GetHashCode() ^ (y.GetHashCode() << 2) ^ (z.GetHashCode() >> 2) ^ (w.GetHashCode() >> 1);
  }
  std::string ToString() const;
};

inline constexpr LQuaternion LQuaternion::identity{LFloat::zero, LFloat::zero, LFloat::zero, LFloat::one};

inline std::string ToText(const LQuaternion& value) {
  return value.ToString();
}

}  // namespace Lockstep::Math
