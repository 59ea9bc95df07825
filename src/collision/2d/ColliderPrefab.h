// The shapes of a 2D collider at fixed offsets, shared by all proxies created from it.
#pragma once

#include <memory>

#include "collision/2d/CTransform2D.h"
#include "collision/2d/LRect.h"
#include "collision/2d/Shapes.h"

namespace Lockstep::Collision2D {

using UnsafeCollision2D::LRect;

struct ColliderPart {
  std::shared_ptr<const CBaseShape> collider;
  CTransform2D transform;
};

struct ColliderPrefab {
  // At least one part. Bounds use only the first one, overlap tests all.
  std::vector<ColliderPart> parts;

  const CBaseShape& collider() const { return *parts.at(0).collider; }
  const CTransform2D& transform() const { return parts.at(0).transform; }
  // Bounds that don't depend on the heading. Logs an error and returns an empty rectangle for a shape without
  // bounds.
  LRect GetBounds() const;
  std::string ToString() const { return collider().ToString(); }
};

inline std::string ToText(const ColliderPrefab& value) {
  return value.ToString();
}

}  // namespace Lockstep::Collision2D
