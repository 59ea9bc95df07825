// Makes scene objects with colliders.
#pragma once

#include "collision/VTColliderProxy.h"
#include "tests/collision/Draws.h"

namespace Lockstep::Collision {

// The braces fill the fields in their order: centre, radius, size, height, kind. Fields that a
// kind does not use keep their defaults.
inline ColliderInfo SphereInfo(LFloat radius) {
  return {{}, radius, {}, {}, EColType::Sphere};
}
inline ColliderInfo BoxInfo(const LVector3& size, EColType kind = EColType::AABB) {
  return {{}, {}, size, {}, kind};
}
// The capsule's lower end is at the object's position.
inline ColliderInfo CapsuleInfo(LFloat radius, LFloat height) {
  return {{LFloat::zero, height / 2, LFloat::zero}, radius, {}, height, EColType::Capsule};
}

// Needs a living engine::World, which it gets as a service. With a parent the position is relative
// to it, otherwise it is in world space. DoInit comes last, when pose, info and IsStatic are set.
// Adding the proxy to a collision system is left to the caller.
inline VTColliderProxy& MakeCollider(const std::string& name, const LVector3& position,
                                     const ColliderInfo& info, bool isStatic = false,
                                     VTTransform* parent = nullptr) {
  engine::SceneObject& object =
      engine::Service<engine::World>().CreateObject(name, parent ? &parent->GetTransform() : nullptr);
  VTTransform& pose = object.AddComponent<VTTransform>();
  if (parent) {
    pose.localPosition(position);
  } else {
    pose.position(position);
  }
  VTColliderProxy& proxy = object.AddComponent<VTColliderProxy>();
  proxy.allColliderInfos.push_back(info);
  proxy.IsStatic(isStatic);
  proxy.DoInit();
  return proxy;
}

// Returns a random shape of one of the kinds that battles use.
inline ColliderInfo DrawInfo(Draws& draws) {
  // Each unit from 0 to 4 stands for one kind, so the four are equally likely.
  const LFloat kind = draws.Between(0, 4);
  // The added 0.4 keeps every side above zero, so that no shape is flat.
  const LVector3 size = draws.Point(1.5).abs() + LVector3(F(0.4), F(0.4), F(0.4));
  if (kind < F(1)) return SphereInfo(size.x);
  if (kind < F(2)) return BoxInfo(size);
  if (kind < F(3)) return BoxInfo(size, EColType::OBB);
  return CapsuleInfo(size.x, size.y * 2);
}

}  // namespace Lockstep::Collision
