// Overlap tests on the ground plane. A box is given by half extents, an up axis of unit length, and the
// radius `r` of its enclosing circle for a quick first test. Shapes that only touch count as overlapping,
// except a circle and a box.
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
