/*
 * Decides whether circles and rotated boxes overlap, without computing a contact. Each box test
 * first compares the enclosing circles, so a radius that is too small would hide real overlaps.
 * After that, distances are projected on the boxes' own axes.
 */
#include "collision/2d/Overlaps.h"

#include "math/LMathExtension.h"

namespace Lockstep::Collision2D::Utils {
namespace {

using Math::LMath;

LVector2 RightOf(LVector2 up) {
  return Math::LMathExtension::RightVec(up);
}

LFloat Along(LVector2 axis, LVector2 v) {
  return LMath::Abs(LVector2::Dot(v, axis));
}

// Half the box's length along `axis`.
LFloat Reach(LVector2 size, LVector2 up, LVector2 axis) {
  // For half extents (2, 1) with up (0, 1), the reach along (1, 0) is 0 * 1 + 1 * 2 = 2.
  return Along(axis, up) * size.y + Along(axis, RightOf(up)) * size.x;
}

// False if an axis of box A separates the two boxes; `d` is the offset between their centres.
bool OverlapOnAxes(LVector2 d, LVector2 sizeA, LVector2 upA, LVector2 sizeB, LVector2 upB) {
  const LVector2 rightA = RightOf(upA);
  return Reach(sizeB, upB, rightA) + sizeA.x >= Along(rightA, d) &&
         Reach(sizeB, upB, upA) + sizeA.y >= Along(upA, d);
}

}  // namespace

bool TestCircleCircle(LVector2 posA, LFloat rA, LVector2 posB, LFloat rB) {
  return (rA + rB) * (rA + rB) >= (posA - posB).sqrMagnitude();
}

bool TestCircleOBB(LVector2 posA, LFloat rA, LVector2 posB, LFloat rB, LVector2 sizeB, LVector2 up) {
  if (!TestCircleCircle(posA, rA, posB, rB)) return false;
  const LVector2 d = posA - posB;
  // The distance by which the circle's centre lies beyond the box's side, or 0 within it. With
  // half extents (1, 1) and an offset of (4, 5), ex is 3 and ey is 4, so a radius of 5 is not
  // enough.
  const LFloat ex = LMath::Max(Along(RightOf(up), d) - sizeB.x, LFloat::zero);
  const LFloat ey = LMath::Max(Along(up, d) - sizeB.y, LFloat::zero);
  return ex * ex + ey * ey < rA * rA;
}

bool TestOBBOBB(LVector2 posA, LFloat rA, LVector2 sizeA, LVector2 upA, LVector2 posB, LFloat rB,
                LVector2 sizeB, LVector2 upB) {
  // One offset serves both calls, since Along drops the sign.
  const LVector2 d = posA - posB;
  return TestCircleCircle(posA, rA, posB, rB) && OverlapOnAxes(d, sizeA, upA, sizeB, upB) &&
         OverlapOnAxes(d, sizeB, upB, sizeA, upA);
}

}  // namespace Lockstep::Collision2D::Utils
