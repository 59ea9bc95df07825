#include "collision/ColliderProxy.h"

#include "collision/Overlaps.h"

namespace Lockstep::Collision {

void ColliderProxy::Describe(engine::TypeBuilder<ColliderProxy>& type) {
  type.Name("Lockstep.Collision.ColliderProxy").Base<Component>();
}

void ColliderProxy::AddCollider(const ColliderShape& shape, const ColliderLocalInfo& localInfo) {
  allCollider.push_back(shape);
  allColliderOffset.push_back(localInfo);
  const Collision::BoundSphere bound = GetBoundSphere();
  boundSphere = Sphere(bound.c, bound.r);
}

void ColliderProxy::UpdatePosition(const LVector3& pos) {
  boundSphere.c = pos;
  for (ColliderShape& shape : allCollider) {
    if (BaseShape* const held = ShapeOf(shape)) held->UpdatePosition(pos);
  }
}

bool ColliderProxy::TestColliderProxy(const ColliderProxy& a, const ColliderProxy& b) {
  return Utils::TestSphereSphere(a.boundSphere, b.boundSphere) && AnyTouch(a.allCollider, b.allCollider);
}

}  // namespace Lockstep::Collision
