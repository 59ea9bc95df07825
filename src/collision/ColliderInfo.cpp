#include "collision/ColliderInfo.h"

#include "core/FixedPointFields.h"

namespace Lockstep::Collision {

void ColliderInfo::Describe(engine::TypeBuilder<ColliderInfo>& type) {
  engine::Registry::Add<EColType>();
  type.Name("Lockstep.Collision.ColliderInfo");
  type.Field("center", &ColliderInfo::center);
  type.Field("radius", &ColliderInfo::radius);
  type.Field("size", &ColliderInfo::size);
  type.Field("height", &ColliderInfo::height);
  type.Field("colType", &ColliderInfo::colType);
}

void DescribeType(engine::TypeBuilder<EColType>& type) {
  type.Name("Lockstep.Collision.EColType");
  constexpr const char* kNames[] = {"Sphere",   "AABB",  "Capsule", "Cylinder", "OBB",     "ColMesh",
                                    "Triangle", "Plane", "Ray",     "Rect",     "Segment", "Polygon"};
  for (size_t i = 0; i < std::size(kNames); ++i) type.Enumerator(kNames[i], static_cast<EColType>(i));
}

}  // namespace Lockstep::Collision
