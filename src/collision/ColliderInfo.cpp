/*
 * Tells the engine which fields of a collider description are stored, after registering the enum
 * that one of them uses.
 */
#include "collision/ColliderInfo.h"

#include "core/FixedPointFields.h"

namespace Lockstep::Collision {

void ColliderInfo::Describe(engine::TypeBuilder<ColliderInfo>& type) {
  using Self = ColliderInfo;
  engine::Registry::Add<EColType>();
  type.Fields<&Self::center, &Self::radius, &Self::size, &Self::height, &Self::colType>();
}

}  // namespace Lockstep::Collision
