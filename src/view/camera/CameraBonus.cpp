#include "view/camera/CameraBonus.h"

namespace battle {
namespace {

using engine::Vector3;

Vector3 OnGround(Vector3 point) {
  return {point.x, 0, point.z};
}

// Returns whether `point` lies between the line from a to b and the line from c to d. The two lines must run
// in opposite directions.
bool IsBetween(Vector3 point, Vector3 a, Vector3 b, Vector3 c, Vector3 d) {
  const Vector3 p = OnGround(point);
  return (a - b).Cross(a - p).Dot((c - d).Cross(c - p)) > 0;
}

}  // namespace

void CameraBonus::Describe(engine::TypeBuilder<CameraBonus>& type) {
  using Self = CameraBonus;
  type.Base<Component>();
  type.Fields<&Self::leftUpCorner, &Self::leftDownCorner, &Self::rightDownCorner, &Self::rightUpCorner,
              &Self::yMin, &Self::yMax>();
}

bool CameraBonus::IsBetweenTopAndBottom(Vector3 point) const {
  const auto& [leftUp, rightUp, rightDown, leftDown] = bonuCorners_;
  return IsBetween(point, leftUp, rightUp, rightDown, leftDown);
}

bool CameraBonus::IsBetweenSides(Vector3 point) const {
  const auto& [leftUp, rightUp, rightDown, leftDown] = bonuCorners_;
  return IsBetween(point, leftDown, leftUp, rightUp, rightDown);
}

void CameraBonus::Move(Vector3 by) {
  for (Vector3& corner : bonuCorners_) corner = OnGround(corner + by);
}

void CameraBonus::ResetBonus() {
  bonuCorners_ = {OnGround(leftUpCorner), OnGround(rightUpCorner), OnGround(rightDownCorner),
                  OnGround(leftDownCorner)};
}

}  // namespace battle
