/*
 * Feeds the results of vector arithmetic into a digest, over 30000 rounds of random operands.
 * `DigestVectors` draws three `LVector3`, two `LVector2` and a number a round and passes them to
 * the helpers. These only read them and draw nothing, so a change in a helper leaves the operands
 * of later rounds as they were.
 */
#include "digest/Groups.h"
#include "math/LMathExtension.h"

namespace digest {
namespace {

using namespace Lockstep::Math;

void Plane(Digest& digest, const LVector2& a, const LVector2& b, LFloat s) {
  // The low 32 bits of the raw value, not the number rounded to an integer.
  const int32_t n = static_cast<int32_t>(s._val);
  digest.Add(a + b, a - b, -a, a * s, a / s, a * n, a / n, a == b);
  digest.Add(a.sqrMagnitude(), a.rawSqrMagnitude(), a.magnitude(), a.normalized());
  digest.Add(LVector2::Min(a, b), LVector2::Max(a, b), LVector2::Dot(a, b), LVector2::Cross(a, b));
  digest.Add(LVector2::Cross(a, s), LVector2::Cross(s, a), LVector2::Lerp(a, b, s), a.Rotate(s));
  // The mask keeps the count between 0 and 7, for negative `n` too: -1 gives 7.
  digest.Add(LVector2::Rotate(a, n & 7), a.ToInt3(), a.GetHashCode());
}

void Space(Digest& digest, const LVector3& a, const LVector3& b, LFloat s) {
  digest.Add(a + b, a - b, -a, a * s, a / s, a * b, a == b, LVector3::Scale(a, b), LVector3::Lerp(a, b, s));
  digest.Add(a.sqrMagnitude(), a.RawSqrMagnitude(), a.magnitude(), a.abs(), a.normalized());
  // `Normalize` works on a copy, as `a` is constant and still needed below.
  digest.Add(LVector3(a).Normalize(s), LVector3::Dot(a, b), LVector3::Cross(a, b), LVector3::Distance(a, b));
  digest.Add(a.GetHashCode());
}

void Frames(Digest& digest, const LVector3& a, const LVector3& b, const LVector3& c, LFloat s) {
  // The axes are neither perpendicular nor of unit length, so `WorldToLocal` and `LocalToWorld`
  // needn't undo each other here.
  const LAxis3D axes(a, b, c);
  digest.Add(axes.WorldToLocal(a), axes.LocalToWorld(c));
  digest.Add(LMath::AngleInt(a, b), LMath::Lerp(a, b, s), LMath::MoveTowards(a, b, s));
  digest.Add(LMath::Transform(a, b, c), LMath::Transform(a, b, c, a));
  digest.Add(LMath::Transform(a, b, c, a, b), LMath::Transform(a, b, c, a, b, c));
}

void Grid(Digest& digest, const LVector3& a, const LVector3& b) {
  const LVector3Int m = LMathExtension::ToLVector3Int(a), n = LMathExtension::Floor(b);
  digest.Add(m, n, m + n, m - n, m * n, m * n.x, m.sqrMagnitude(), m.magnitude(),
             LVector3Int::Distance(m, n));
  digest.Add(LVector3Int::Min(m, n), LVector3Int::Max(m, n), m.GetHashCode(), LMathExtension::ToLVector3(m));
  const LVector2Int p = static_cast<LVector2Int>(m), q = static_cast<LVector2Int>(n);
  digest.Add(p + q, p - q, p * q, p * q.x, p.sqrMagnitude(), p.magnitude(), LVector2Int::Distance(p, q));
  digest.Add(LVector2Int::Min(p, q), LVector2Int::Max(p, q), p.GetHashCode(), LMathExtension::ToLVector2(p));
}

void Border(Digest& digest, const LVector2& a, const LVector3& b) {
  digest.Add(LMathExtension::ToDeg(a), LMathExtension::RightVec(a), LMathExtension::LeftVec(a));
  // Goes to the engine's vector and back, so that the hash covers both conversions.
  digest.Add(LMathExtension::ToLVector3(LMathExtension::ToVector3(b)));
}

}  // namespace

void DigestVectors(Digest& digest) {
  Operands operands(2);
  for (int i = 0; i < 30000; ++i) {
    // False in rounds 0, 4, 8 and so on, which is 7500 of the 30000.
    const bool usual = i % 4 != 0;
    const LVector3 a = operands.Vector3(usual);
    const LVector3 b = operands.Vector3(usual);
    const LVector3 c = operands.Vector3(usual);
    const LVector2 d = operands.Vector2(usual);
    const LVector2 e = operands.Vector2(usual);
    const LFloat s = operands.Number(usual);
    Plane(digest, d, e, s);
    Space(digest, a, b, s);
    Frames(digest, a, b, c, s);
    Grid(digest, a, b);
    Border(digest, d, a);
  }
}

}  // namespace digest
