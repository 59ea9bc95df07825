// Whether colliders on the ground plane overlap. Circles and boxes do; segments, rays and polygons never.
#pragma once

#include "collision/2d/ColliderPrefab.h"

namespace Lockstep::Collision2D::CollisionHelper {

// Two shapes where the transforms put them.
bool CheckCollision(const CBaseShape& col1, const Transform2D& trans1, const CBaseShape& col2,
                    const Transform2D& trans2);

// Any shape of the one with any of the other.
bool CheckCollision(const ColliderPrefab& col1, const CTransform2D& trans1, const ColliderPrefab& col2,
                    const CTransform2D& trans2);
// With a box of the half extents `size`.
bool CheckCollision(const ColliderPrefab& col1, const CTransform2D& trans1, LVector2 pos, LVector2 size,
                    LVector2 up);
// With a circle.
bool CheckCollision(const ColliderPrefab& col1, const CTransform2D& trans1, LVector2 pos, LFloat radius);

}  // namespace Lockstep::Collision2D::CollisionHelper
