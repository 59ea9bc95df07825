#include "collision/ColliderInfo.h"

#include "core/FixedPointFields.h"

namespace Lockstep::Collision {

void ColliderInfo::Describe(engine::TypeBuilder<ColliderInfo>& type) {
  using Self = ColliderInfo;
  engine::Registry::Add<EColType>();
  type.Name("Lockstep.Collision.ColliderInfo");
  type.Fields<&Self::center, &Self::radius, &Self::size, &Self::height, &Self::colType>();
}

void DescribeType(engine::TypeBuilder<EColType>& type) {
  type.Name("Lockstep.Collision.EColType");
  constexpr const char* kNames[] = {"Sphere",   "AABB",  "Capsule", "Cylinder", "OBB",     "ColMesh",
                                    "Triangle", "Plane", "Ray",     "Rect",     "Segment", "Polygon"};
  for (size_t i = 0; i < std::size(kNames); ++i) type.Enumerator(kNames[i], static_cast<EColType>(i));
}

}  // namespace Lockstep::Collision
