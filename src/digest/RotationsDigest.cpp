/*
 * Hashes quaternion and matrix functions over 20000 rounds. In three rounds of four, rotations are
 * normalized and components stay within 100; in the fourth they have any size, so results for
 * non-unit quaternions count too.
 */
#include "digest/Groups.h"
#include "math/LMathExtension.h"

namespace digest {
namespace {

using namespace Lockstep::Math;

void Algebra(Digest& digest, const LQuaternion& p, const LQuaternion& q, const LVector3& v) {
  // Normalize changes its object, so it gets a copy, and p stays as drawn for the other results.
  LQuaternion unit = p;
  unit.Normalize();
  LFloat angle;
  LVector3 axis;
  p.ToAngleAxis(angle, axis);
  digest.Add(p * q, p * v, LQuaternion::Dot(p, q), LQuaternion::Inverse(p), unit, LQuaternion::Angle(p, q));
  digest.Add(p.eulerAngles(), angle, axis, p.GetHashCode());
}

void Mixing(Digest& digest, const LQuaternion& p, const LQuaternion& q, LFloat t) {
  digest.Add(LQuaternion::Lerp(p, q, t), LQuaternion::Slerp(p, q, t), LQuaternion::LerpUnclamped(p, q, t));
  digest.Add(LQuaternion::SlerpUnclamped(p, q, t), LQuaternion::RotateTowards(p, q, t));
}

// `a` serves as axis, as Euler angles and as direction, without being normalized first.
void Directions(Digest& digest, const LVector3& a, const LVector3& b, LFloat angle) {
  digest.Add(LQuaternion::AngleAxis(angle, a), LQuaternion::Euler(a), LQuaternion::LookRotation(a));
  digest.Add(LQuaternion::LookRotation(a, b), LQuaternion::LookAt(a, b));
  // Scripts turn parts of a stage by it.
  const engine::Quaternion turn = engine::Quaternion::Euler(LMathExtension::ToVector3(a));
  // Added one by one, as Digest has no Mix for this quaternion type.
  digest.Add(turn.x, turn.y, turn.z, turn.w);
}

void Matrices(Digest& digest, const LQuaternion& p, const LVector3& a, const LVector3& b, const LVector3& c) {
  // m is built from three arbitrary vectors and is seldom a rotation, while turn comes from a
  // quaternion, so the conversions get both kinds.
  const LMatrix33 m(a, b, c), turn = LQuaternion::QuaternionToMatrix(p);
  digest.Add(m * turn, m * a, LQuaternion::MatrixToEuler(m), LQuaternion::MatrixToQuaternion(m));
  digest.Add(LQuaternion::MatrixToQuaternion(turn), m.GetHashCode());
}

}  // namespace

void DigestRotations(Digest& digest) {
  Operands operands(3);
  for (int i = 0; i < 20000; ++i) {
    const bool usual = i % 4 != 0;
    const LQuaternion p = operands.Rotation(usual);
    const LQuaternion q = operands.Rotation(usual);
    const LVector3 a = operands.Vector3(usual);
    const LVector3 b = operands.Vector3(usual);
    const LVector3 c = operands.Vector3(usual);
    // Usual values / 50 are -2 to 2, so the interpolations also get factors outside 0 to 1.
    const LFloat t = usual ? operands.Usual() / 50 : operands.Any();
    Algebra(digest, p, q, a);
    Mixing(digest, p, q, t);
    Directions(digest, a, b, t);
    Matrices(digest, p, a, b, c);
  }
}

}  // namespace digest
