// Overlap tests for colliders on the ground plane. Only circles and boxes can overlap; segments, rays and
// polygons never do.
#pragma once

#include "collision/2d/ColliderPrefab.h"

namespace Lockstep::Collision2D::CollisionHelper {

// Tests two shapes at the given poses.
bool CheckCollision(const CBaseShape& col1, const Transform2D& trans1, const CBaseShape& col2,
                    const Transform2D& trans2);

// Tests all shapes of both colliders.
bool CheckCollision(const ColliderPrefab& col1, const CTransform2D& trans1, const ColliderPrefab& col2,
                    const CTransform2D& trans2);
// Tests against a box with the half extents `size`.
bool CheckCollision(const ColliderPrefab& col1, const CTransform2D& trans1, LVector2 pos, LVector2 size,
                    LVector2 up);
// Tests against a circle.
bool CheckCollision(const ColliderPrefab& col1, const CTransform2D& trans1, LVector2 pos, LFloat radius);

}  // namespace Lockstep::Collision2D::CollisionHelper
