/*
 * Decides whether two colliders overlap by testing their parts pairwise until one pair touches.
 * The prefab overloads add a part's offset to its collider's pose and hand single shapes to the
 * first CheckCollision, which picks the circle or box test. Box and circle queries are wrapped in
 * a temporary shape and take the same path.
 */
#include "collision/2d/CollisionHelper.h"

#include <algorithm>

#include "collision/2d/Overlaps.h"

namespace Lockstep::Collision2D::CollisionHelper {
namespace {

// An axis-aligned box uses the fixed up axis, so that one box test serves both kinds of box.
LVector2 UpOf(const CAABB& box) {
  return box.TypeId() == EShape2D::OBB ? static_cast<const COBB&>(box).up : LVector2::up;
}

bool CheckParts(const ColliderPrefab& col1, const CTransform2D& trans1, const CBaseShape& col2,
                const Transform2D& trans2) {
  return std::any_of(col1.parts.begin(), col1.parts.end(), [&](const ColliderPart& part) {
    return CheckCollision(*part.collider, trans1 + part.transform, col2, trans2);
  });
}

}  // namespace

bool CheckCollision(const CBaseShape& col1, const Transform2D& trans1, const CBaseShape& col2,
                    const Transform2D& trans2) {
  // Pass the lower type first, so that a circle precedes a box.
  if (col2.TypeId() < col1.TypeId()) return CheckCollision(col2, trans2, col1, trans1);
  // The types are in order here, so checking the lower against Circle and the higher against OBB
  // covers both.
  if (col1.TypeId() < EShape2D::Circle || col2.TypeId() > EShape2D::OBB) return false;

  const LFloat radius1 = static_cast<const CCircle&>(col1).radius;
  // Boxes carry a radius as well, which the box tests take along with the size.
  const LFloat radius2 = static_cast<const CCircle&>(col2).radius;
  if (col2.TypeId() == EShape2D::Circle) {
    return Utils::TestCircleCircle(trans1.pos, radius1, trans2.pos, radius2);
  }
  const auto& box2 = static_cast<const CAABB&>(col2);
  if (col1.TypeId() == EShape2D::Circle) {
    return Utils::TestCircleOBB(trans1.pos, radius1, trans2.pos, radius2, box2.size, UpOf(box2));
  }
  const auto& box1 = static_cast<const CAABB&>(col1);
  return Utils::TestOBBOBB(trans1.pos, radius1, box1.size, UpOf(box1), trans2.pos, radius2, box2.size,
                           UpOf(box2));
}

bool CheckCollision(const ColliderPrefab& col1, const CTransform2D& trans1, const ColliderPrefab& col2,
                    const CTransform2D& trans2) {
  return std::any_of(col2.parts.begin(), col2.parts.end(), [&](const ColliderPart& part) {
    return CheckParts(col1, trans1, *part.collider, trans2 + part.transform);
  });
}

bool CheckCollision(const ColliderPrefab& col1, const CTransform2D& trans1, LVector2 pos, LVector2 size,
                    LVector2 up) {
  COBB box;
  // The radius reaches the corners: half extents (3, 4) give 5.
  box.radius = size.magnitude();
  box.size = size;
  box.up = up;
  return CheckParts(col1, trans1, box, {pos, {}, {}});
}

bool CheckCollision(const ColliderPrefab& col1, const CTransform2D& trans1, LVector2 pos, LFloat radius) {
  return CheckParts(col1, trans1, CCircle(radius), {pos, {}, {}});
}

}  // namespace Lockstep::Collision2D::CollisionHelper
