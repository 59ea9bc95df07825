/*
 * Builds, interpolates and converts rotations in fixed-point numbers, where a raw value of 10000
 * is 1. Euler angles become a product of three quaternions, while the way back and the look
 * rotations go through a 3 x 3 matrix. The interpolations first negate one end if needed to take
 * the shorter way. MatrixToEuler relies on the order of rotations in Euler, so the two must change
 * together.
 */
#include "math/LQuaternion.h"

#include "engine/base/Format.h"

namespace Lockstep::Math {
namespace {

LFloat Length(const LQuaternion& q) {
  return LMath::Sqrt(LQuaternion::Dot(q, q));
}

// Gives the same rotation as q, since both signs of a quaternion turn a vector alike.
LQuaternion operator-(const LQuaternion& q) {
  return {-q.x, -q.y, -q.z, -q.w};
}

}  // namespace

// The dot product is the cosine of half the angle. Its sign is dropped because q and -q are the
// same rotation, so the result is at most about 180: a dot of 0.5 gives 2 * 60 = 120.
LFloat LQuaternion::Angle(const LQuaternion& a, const LQuaternion& b) {
  const LFloat half = LMath::Acos(LMath::Min(LMath::Abs(Dot(a, b)), LFloat::one));
  return LMath::Rad2Deg * (half * LFloat::two);
}

LQuaternion LQuaternion::AngleAxis(LFloat angle, const LVector3& axis) {
  const LVector3 unit = axis.normalized();
  LFloat s, c;
  LMath::SinCos(s, c, LFloat::half * (angle * LMath::Deg2Rad));
  return {s * unit.x, s * unit.y, s * unit.z, c};
}

LQuaternion LQuaternion::Euler(LFloat x, LFloat y, LFloat z) {
  LFloat sx, cx, sy, cy, sz, cz;
  // Deg2Rad360 already halves the angle: 90 degrees give 90 * 0.0087 = 0.783, about a quarter of
  // pi.
  LMath::SinCos(sx, cx, x * LMath::Deg2Rad360);
  LMath::SinCos(sy, cy, y * LMath::Deg2Rad360);
  LMath::SinCos(sz, cz, z * LMath::Deg2Rad360);
  const LFloat none;
  return LQuaternion(none, sy, none, cy) * LQuaternion(sx, none, none, cx) * LQuaternion(none, none, sz, cz);
}

LVector3 LQuaternion::eulerAngles() const {
  return LMath::Rad2Deg * MatrixToEuler(QuaternionToMatrix(*this));
}

void LQuaternion::ToAngleAxis(LFloat& angle, LVector3& axis) const {
  const LFloat radians = LFloat::two * LMath::Acos(w);
  // Without a rotation there is no axis to find, and the root below would be 0 as a divisor.
  if (radians == LFloat::zero) {
    angle = LFloat::zero;
    axis = LVector3::right;
    return;
  }
  // The root is the sine of half the angle, which is also the length of (x, y, z), so k scales the
  // axis to length 1.
  const LFloat k = 1 / LMath::Sqrt(LFloat::one - w * w);
  axis = {x * k, y * k, z * k};
  angle = radians * LMath::Rad2Deg;
}

LQuaternion LQuaternion::LookRotation(const LVector3& forward, const LVector3& upwards) {
  return MatrixToQuaternion(LookRotationToMatrix(forward, upwards));
}

LQuaternion LQuaternion::Lerp(const LQuaternion& a, const LQuaternion& b, LFloat t) {
  return LerpUnclamped(a, b, LMath::Clamp01(t));
}

LQuaternion LQuaternion::Slerp(const LQuaternion& a, const LQuaternion& b, LFloat t) {
  return SlerpUnclamped(a, b, LMath::Clamp01(t));
}

LQuaternion LQuaternion::LerpUnclamped(const LQuaternion& a, const LQuaternion& b, LFloat t) {
  const LQuaternion to = Dot(a, b) < 0 ? -b : b;
  const LQuaternion r{a.x + (to.x - a.x) * t, a.y + (to.y - a.y) * t, a.z + (to.z - a.z) * t,
                      a.w + (to.w - a.w) * t};
  // The straight line between two unit quaternions runs inside the sphere: halfway between two
  // with a dot of 0, the length is only about 0.71.
  const LFloat length = Length(r);
  return {r.x / length, r.y / length, r.z / length, r.w / length};
}

LQuaternion LQuaternion::SlerpUnclamped(const LQuaternion& q1, const LQuaternion& q2, LFloat t) {
  const LFloat dot = Dot(q1, q2);
  const LQuaternion to = dot < 0 ? -q2 : q2;
  const LFloat cosine = LMath::Abs(dot);
  // The sine would be too small to divide by.
  if (cosine._val > 9999) return Lerp(q1, to, t);

  const LFloat angle = LMath::Acos(cosine);
  // Dividing by the sine makes the weights fit the arc: for an angle of 60 degrees and t = 0.5,
  // both are 0.5 / 0.866, about 0.577.
  const LFloat k = 1 / LMath::Sin(angle);
  const LFloat a = LMath::Sin(angle * (LFloat::one - t));
  const LFloat b = LMath::Sin(t * angle);
  return {(a * q1.x + to.x * b) * k, (a * q1.y + to.y * b) * k, (a * q1.z + to.z * b) * k,
          (a * q1.w + to.w * b) * k};
}

LQuaternion LQuaternion::RotateTowards(const LQuaternion& from, const LQuaternion& to,
                                       LFloat maxDegreesDelta) {
  const LFloat angle = Angle(from, to);
  if (angle == LFloat::zero) return to;
  // The step becomes a share of the whole angle, 30 of 90 degrees giving t = 0.3333; the limit of
  // 1 prevents overshooting.
  return SlerpUnclamped(from, to, LMath::Min(LFloat::one, maxDegreesDelta / angle));
}

LQuaternion LQuaternion::FromToRotation(const LVector3&, const LVector3&) {
  throw std::out_of_range("Not Available!");
}

void LQuaternion::SetFromToRotation(const LVector3& fromDirection, const LVector3& toDirection) {
  FromToRotation(fromDirection, toDirection);
}

LVector3 LQuaternion::MatrixToEuler(const LMatrix33& m) {
  LVector3 angles;
  // m12 is minus the sine of x. At its extremes y and z turn about the same axis, so z is set to 0
  // and y takes their sum here, or y - z in the next branch.
  if (m.m12._val > 9999) {
    angles = {-LMath::PIHalf, LMath::Atan2(-m.m01, m.m00), LFloat::zero};
  } else if (m.m12._val < -9999) {
    angles = {LMath::PIHalf, LMath::Atan2(m.m01, m.m00), LFloat::zero};
  } else {
    angles = {LMath::Asin(-m.m12), LMath::Atan2(m.m02, m.m22), LMath::Atan2(m.m10, m.m11)};
  }
  for (LFloat* angle : {&angles.x, &angles.y, &angles.z}) {
    if (*angle < 0) {
      *angle += LMath::PI2;
    } else if (*angle > LMath::PI2) {
      *angle -= LMath::PI2;
    }
  }
  return angles;
}

// `viewVec` must not be zero or parallel to `upVec`, or a length to divide by is 0. `upVec`
// needn't be perpendicular, as the up column is computed anew.
LMatrix33 LQuaternion::LookRotationToMatrix(const LVector3& viewVec, const LVector3& upVec) {
  const LVector3 forward = viewVec / viewVec.magnitude();
  const LVector3 side = LVector3::Cross(upVec, forward);
  const LVector3 right = side / side.magnitude();
  return {right, LVector3::Cross(forward, right), forward};
}

LQuaternion LQuaternion::MatrixToQuaternion(const LMatrix33& m) {
  LQuaternion q;
  const LFloat trace = m.m00 + m.m11 + m.m22;
  // For a rotation matrix the trace is 4 * w * w - 1, so s is 2 * w and above 1 here, which keeps
  // the divisor large. The identity has trace 3, s = 2 and w = 1.
  if (trace > 0) {
    const LFloat s = LMath::Sqrt(trace + LFloat::one);
    const LFloat k = LFloat::half / s;
    q = {(m.m21 - m.m12) * k, (m.m02 - m.m20) * k, (m.m10 - m.m01) * k, s * LFloat::half};
  } else {
    // Start with the largest element of the diagonal.
    int32_t i = m.m00 < m.m11 ? 1 : 0;
    if (m(i, i) < m.m22) i = 2;
    // j and k follow i cyclically, which keeps the signs right in the formula for w. Half a turn
    // about y has the diagonal -1, 1, -1, so i = 1, s = 2 and y = 1.
    const int32_t j = (i + 1) % 3;
    const int32_t k = (i + 2) % 3;
    const LFloat s = LMath::Sqrt(m(i, i) - m(j, j) - m(k, k) + LFloat::one);
    const LFloat g = LFloat::half / s;
    q[i] = s * LFloat::half;
    q.w = (m(k, j) - m(j, k)) * g;
    q[j] = (m(j, i) + m(i, j)) * g;
    q[k] = (m(k, i) + m(i, k)) * g;
  }
  q.Normalize();
  return q;
}

std::string LQuaternion::ToString() const {
  return engine::Format("({0}, {1}, {2}, {3})", x, y, z, w);
}

}  // namespace Lockstep::Math
