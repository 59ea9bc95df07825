/*
 * Builds the derived data of the box shapes and the log texts of all shapes. For a rotated box,
 * each setter computes both the angle and the up axis, so changing one field directly would leave
 * the other stale.
 */
#include "collision/2d/Shapes.h"

#include "engine/base/Format.h"
#include "math/LMathExtension.h"

namespace Lockstep::Collision2D {

std::string ToText(EShape2D kind) {
  // Indexed by the enum's value, so the order must match EShape2D; the last entry serves
  // EnumCount.
  constexpr const char* kNames[] = {"Segment", "Ray", "Circle", "AABB", "OBB", "Polygon", "BaseShape"};
  return kNames[static_cast<size_t>(kind)];
}

std::string CBaseShape::ToString() const {
  return "Lockstep.Collision2D.C" + ToText(TypeId());
}

std::string CCircle::ToString() const {
  return engine::Format("radius:{0}", radius);
}

std::string CAABB::ToString() const {
  return engine::Format("{0} size:{1}", CCircle::ToString(), size);
}

std::string COBB::ToString() const {
  return engine::Format("{0} deg:{1} up:{2}", CAABB::ToString(), deg, up);
}

void CAABB::CreateVertexes() {
  vertexes = {-size, LVector2(size.x, -size.y), size, LVector2(-size.x, size.y)};
  for (size_t i = 0; i < vertexes.size(); ++i) {
    // For size (2, 1) the first edge is (4, 0), and its right side (0, -1) points outwards.
    const LVector2 edge = vertexes[(i + 1) % vertexes.size()] - vertexes[i];
    normals[i] = Math::LMathExtension::RightVec(edge).normalized();
  }
}

void COBB::SetDeg(LFloat rdeg) {
  deg = rdeg;
  const LFloat radians = rdeg * LMath::Deg2Rad;
  // 90 degrees gives (-1, 0), which SetUp turns back into 90.
  up = {-LMath::Sin(radians), LMath::Cos(radians)};
}

void COBB::SetUp(LVector2 value) {
  up = value;
  deg = LMath::Atan2(-up.x, up.y) * LMath::Rad2Deg;
}

void COBB::Rotate(LFloat rdeg) {
  // A sum of 370 becomes 10 and -370 becomes -10, as the remainder keeps its sign.
  const LFloat sum = deg + rdeg;
  // Keep exactly 360 degrees: the trigonometric tables return a slightly different direction than for 0.
  SetDeg(LMath::Abs(sum) > LFloat::f360 ? LFloat::FromRaw(sum._val % LFloat::f360._val) : sum);
}

}  // namespace Lockstep::Collision2D
