// Whether two shapes on the ground plane overlap. A box has half extents, an up axis of unit length, and a
// radius `r` around it that sorts out most pairs first. Shapes that only touch overlap, but a circle and a
// box don't.
#pragma once

#include "math/LMath.h"

namespace Lockstep::Collision2D::Utils {

using Math::LFloat;
using Math::LVector2;

bool TestCircleCircle(LVector2 posA, LFloat rA, LVector2 posB, LFloat rB);
bool TestCircleOBB(LVector2 posA, LFloat rA, LVector2 posB, LFloat rB, LVector2 sizeB, LVector2 up);
bool TestOBBOBB(LVector2 posA, LFloat rA, LVector2 sizeA, LVector2 upA, LVector2 posB, LFloat rB,
                LVector2 sizeB, LVector2 upB);

}  // namespace Lockstep::Collision2D::Utils
