// A pose on the ground plane: position, height, and a heading in degrees, clockwise from +z (0) to +x (90).
// The heading isn't normalized.
#pragma once

#include "math/LMathExtension.h"

namespace Lockstep::Collision2D {

using Math::LFloat;
using Math::LMath;
using Math::LVector2;
using Math::LVector3;

struct Transform2D {
  // The x and z coordinates in 3D space.
  LVector2 pos;
  LFloat y;
  LFloat deg;
};

// An object's pose, shared with the code that moves it.
class CTransform2D : public Transform2D {
 public:
  CTransform2D() = default;
  explicit CTransform2D(LVector2 place, LFloat height = LFloat::zero, LFloat heading = LFloat::zero)
      : Transform2D{place, height, heading} {}

  LVector3 Pos3() const { return Math::LMathExtension::ToLVector3XZ(pos, y); }
  void Pos3(const LVector3& value) {
    pos = Math::LMathExtension::ToLVector2XZ(value);
    y = value.y;
  }
  // Unit vector of the heading.
  LVector2 forward() const;
  void forward(LVector2 value) { deg = ToDeg(value); }
  void Reset() { *this = {}; }

  // Convert from the object's own axes. Directions are only rotated.
  LVector2 TransformPoint(LVector2 point) const { return pos + TransformDirection(point); }
  LVector2 TransformDirection(LVector2 dir) const;
  LVector2 TransformVector(LVector2 vec) const { return TransformDirection(vec); }

  // Adds all components; the offset `b` is not rotated.
  friend Transform2D operator+(const CTransform2D& a, const CTransform2D& b) {
    return {a.pos + b.pos, a.y + b.y, a.deg + b.deg};
  }

  static LFloat ToDeg(LVector2 dir) { return Math::LMathExtension::ToDeg(dir); }
  // Removes whole turns and keeps the sign.
  static LFloat AbsDeg(LFloat deg) { return LFloat::FromRaw(deg._val % LFloat::f360._val); }
  // Turns `cursDeg` towards `toDeg` by the shorter way and by at most `turnVal`. `isLessDeg` is set when the
  // target heading is reached.
  static LFloat TurnToward(LFloat toDeg, LFloat cursDeg, LFloat turnVal, bool& isLessDeg);
  static LFloat TurnToward(LVector2 targetPos, LVector2 currentPos, LFloat cursDeg, LFloat turnVal,
                           bool& isLessDeg);

  std::string ToString() const;
};

inline std::string ToText(const CTransform2D& value) {
  return value.ToString();
}

}  // namespace Lockstep::Collision2D
