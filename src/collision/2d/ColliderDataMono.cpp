/*
 * Describes the collider component and its data to the engine's type system. The component's
 * Describe also registers the data type, since its one field holds such a value.
 */
#include "collision/2d/ColliderDataMono.h"

namespace Lockstep::Collision2D {

void ColliderData::Describe(engine::TypeBuilder<ColliderData>& type) {
  using Self = ColliderData;
  type.Fields<&Self::radius, &Self::size, &Self::deg, &Self::isTrigger, &Self::isStatic>()
      .InertFields<&Self::y, &Self::pos, &Self::high, &Self::up>();
}

void ColliderDataMono::Describe(engine::TypeBuilder<ColliderDataMono>& type) {
  engine::Registry::Add<ColliderData>();
  type.Base<Component>();
  type.Fields<&ColliderDataMono::colliderData>();
}

}  // namespace Lockstep::Collision2D
