/*
 * Converts a heading to a direction, rotates vectors by it and turns it towards a target.
 */
#include "collision/2d/CTransform2D.h"

#include "engine/base/Format.h"

namespace Lockstep::Collision2D {

LVector2 CTransform2D::forward() const {
  LFloat s, c;
  // The heading runs clockwise from +z, the angle for SinCos counterclockwise from +x: heading 0
  // becomes 90 degrees and gives (0, 1).
  LMath::SinCos(s, c, (90 - deg) * LMath::Deg2Rad);
  return {c, s};
}

LVector2 CTransform2D::TransformDirection(LVector2 dir) const {
  const LVector2 ahead = forward();
  return ahead * dir.y + Math::LMathExtension::RightVec(ahead) * dir.x;
}

LFloat CTransform2D::TurnToward(LFloat toDeg, LFloat cursDeg, LFloat turnVal, bool& isLessDeg) {
  const LFloat cur = AbsDeg(cursDeg);
  LFloat diff = toDeg - cur;
  isLessDeg = LMath::Abs(diff) < turnVal;
  if (isLessDeg) return toDeg;
  // From 10 to 350 the difference of 340 becomes -20, so a turn of 5 gives 5, not 15.
  if (LMath::Abs(diff) > LFloat::f180) diff -= LFloat::f360 * LMath::Sign(diff);
  return cur + turnVal * LMath::Sign(diff);
}

LFloat CTransform2D::TurnToward(LVector2 targetPos, LVector2 currentPos, LFloat cursDeg, LFloat turnVal,
                                bool& isLessDeg) {
  return TurnToward(ToDeg((targetPos - currentPos).normalized()), cursDeg, turnVal, isLessDeg);
}

std::string CTransform2D::ToString() const {
  return engine::Format("(deg:{0} pos:{1} y:{2})", deg, pos, y);
}

}  // namespace Lockstep::Collision2D
