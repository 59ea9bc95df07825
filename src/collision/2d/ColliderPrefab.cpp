/*
 * Computes a rectangle around a collider's first shape, centred on that part's offset.
 */
#include "collision/2d/ColliderPrefab.h"

#include "core/Logging.h"

namespace Lockstep::Collision2D {

LRect ColliderPrefab::GetBounds() const {
  const CBaseShape& shape = collider();
  switch (shape.TypeId()) {
    case EShape2D::Circle:
    case EShape2D::OBB: {
      // A turned box has a radius too, and using it keeps the bounds independent of the angle:
      // radius 5 gives a 10 by 10 square.
      const LFloat radius = static_cast<const CCircle&>(shape).radius;
      return LRect::CreateRect(transform().pos, {radius, radius});
    }
    case EShape2D::AABB:
      return LRect::CreateRect(transform().pos, static_cast<const CAABB&>(shape).size);
    default:
      Logging::Debug::LogError("No support type" + ToText(shape.TypeId()));
      return LRect::zero;
  }
}

}  // namespace Lockstep::Collision2D
