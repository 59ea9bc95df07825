// What a 2D collider looks like: shapes at fixed offsets, shared by the proxies made from it.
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
  // At least one. Bounds look at the first alone, overlap tests at all.
  std::vector<ColliderPart> parts;

  const CBaseShape& collider() const { return *parts.at(0).collider; }
  const CTransform2D& transform() const { return parts.at(0).transform; }
  // The same for every heading. Empty, with an error in the log, for a shape that has none.
  LRect GetBounds() const;
  std::string ToString() const { return collider().ToString(); }
};

inline std::string ToText(const ColliderPrefab& value) {
  return value.ToString();
}

}  // namespace Lockstep::Collision2D
