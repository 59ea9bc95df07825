// A simple collider in scenes: all its shapes share one position, and no collision world contains it. Fights
// use VTColliderProxy.
#pragma once

#include "collision/ColliderShape.h"
#include "engine/Component.h"

namespace Lockstep::Collision {

struct ColliderLocalInfo {
  static const ColliderLocalInfo identity;

  LVector3 offset;
  LVector3 rotation;
};

inline constexpr ColliderLocalInfo ColliderLocalInfo::identity{};

class ColliderProxy final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ColliderProxy>& type);

  // ---- Nothing in the program calls these.
  const Sphere& BoundSphere() const { return boundSphere_; }
  // The first shape; null without one.
  const BaseShape* Collider() const { return FirstShape(allCollider_); }

  void AddCollider(const ColliderShape& shape, const ColliderLocalInfo& localInfo);
  Collision::BoundSphere GetBoundSphere() const { return EnclosingSphere(allCollider_); }
  // Moves all shapes to `pos` and ignores their offsets.
  void UpdatePosition(const LVector3& pos);
  void UpdateRotation(const LVector3& forward, const LVector3& up) {
    Collision::UpdateRotation(allCollider_, forward, up);
  }

  // Tests disabled colliders too.
  static bool TestColliderProxy(const ColliderProxy& a, const ColliderProxy& b);

 private:
  std::vector<ColliderShape> allCollider_;
  std::vector<ColliderLocalInfo> allColliderOffset_;
  Sphere boundSphere_;
};

}  // namespace Lockstep::Collision
