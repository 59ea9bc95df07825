/*
 * Holds shapes that move together, with a sphere around them as a cheap first test:
 * TestColliderProxy compares single shapes just for proxies whose spheres touch.
 */
#include "collision/ColliderProxy.h"

#include "collision/Overlaps.h"

namespace Lockstep::Collision {

void ColliderProxy::Describe(engine::TypeBuilder<ColliderProxy>& type) {
  type.Base<Component>();
}

void ColliderProxy::AddCollider(const ColliderShape& shape, const ColliderLocalInfo& localInfo) {
  allCollider_.push_back(shape);
  allColliderOffset_.push_back(localInfo);
  // Must follow the push_back, since the sphere is computed from the whole list, new shape
  // included.
  const Collision::BoundSphere bound = GetBoundSphere();
  boundSphere_ = Sphere(bound.c, bound.r);
}

void ColliderProxy::UpdatePosition(const LVector3& pos) {
  boundSphere_.c = pos;
  for (ColliderShape& shape : allCollider_) {
    if (BaseShape* const held = ShapeOf(shape)) held->UpdatePosition(pos);
  }
}

bool ColliderProxy::TestColliderProxy(const ColliderProxy& a, const ColliderProxy& b) {
  return Utils::TestSphereSphere(a.boundSphere_, b.boundSphere_) && AnyTouch(a.allCollider_, b.allCollider_);
}

}  // namespace Lockstep::Collision
