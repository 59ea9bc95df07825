// The physics library's shape for a collider, in world size.
#pragma once

#include <btBulletCollisionCommon.h>

#include <memory>

#include "engine/Transform.h"
#include "engine/scene/physics/Bodies.h"

namespace engine {

inline btVector3 ToBullet(Vector3 v) {
  return {v.x, v.y, v.z};
}
inline btQuaternion ToBullet(Quaternion q) {
  return {q.x, q.y, q.z, q.w};
}
inline Vector3 FromBullet(const btVector3& v) {
  return {v.x(), v.y(), v.z()};
}
inline Quaternion FromBullet(const btQuaternion& q) {
  return {q.x(), q.y(), q.z(), q.w()};
}

class BulletShape {
 public:
  // Everything that a collider's shape depends on. While its Measures stay equal, the collider keeps its
  // shape.
  struct Measures {
    std::array<float, 10> sizes{};
    const Mesh* mesh = nullptr;
    uint32_t version = 0;
    bool operator==(const Measures&) const = default;
  };
  static Measures Measure(const EngineCollider& collider);

  BulletShape(const EngineCollider& collider, const Measures& measures);
  btCollisionShape* Get() const { return shape_.get(); }
  // Pose of the shape's middle, relative to the collider's position and rotation.
  const btTransform& GetOffset() const { return offset_; }

 private:
  void MakeMesh(const MeshCollider& collider, Vector3 scale);

  std::unique_ptr<btTriangleMesh> triangles_;
  std::unique_ptr<btCollisionShape> shape_;
  btTransform offset_ = btTransform::getIdentity();
};

}  // namespace engine
