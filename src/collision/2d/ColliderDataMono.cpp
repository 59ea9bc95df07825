#include "collision/2d/ColliderDataMono.h"

namespace Lockstep::Collision2D {

void ColliderData::Describe(engine::TypeBuilder<ColliderData>& type) {
  type.Name("Lockstep.Collision2D.ColliderData");
  type.Field("y", &ColliderData::y).Field("pos", &ColliderData::pos);
  type.Field("high", &ColliderData::high).Field("up", &ColliderData::up);
  type.Field("radius", &ColliderData::radius);
  type.Field("size", &ColliderData::size);
  type.Field("deg", &ColliderData::deg);
  type.Field("isTrigger", &ColliderData::isTrigger);
  type.Field("isStatic", &ColliderData::isStatic);
}

void ColliderDataMono::Describe(engine::TypeBuilder<ColliderDataMono>& type) {
  engine::Registry::Add<ColliderData>();
  type.Name("Lockstep.Collision2D.ColliderDataMono").Base<Component>();
  type.Field("colliderData", &ColliderDataMono::colliderData);
}

}  // namespace Lockstep::Collision2D
