// One collider description, as scenes store it.
#pragma once

#include "collision/BaseShape.h"
#include "engine/TypeBuilder.h"

namespace Lockstep::Collision {

struct ColliderInfo {
  static void Describe(engine::TypeBuilder<ColliderInfo>& type);

  // Offset from the object, before its rotation and scale.
  LVector3 center;
  LFloat radius;
  // Full edge lengths of a box.
  LVector3 size;
  // Full height of a capsule with its caps.
  LFloat height;
  EColType colType = EColType::Sphere;

  bool operator==(const ColliderInfo&) const = default;
};

}  // namespace Lockstep::Collision
