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
    Matrix stretch;  // scale and skew along the collider's own axes; no translation
    std::array<float, 7> sizes{};
    const Mesh* mesh = nullptr;
    uint32_t version = 0;
    // Exact, unlike the comparison of vectors.
    bool operator==(const Measures& other) const;
  };
  static Measures Measure(const EngineCollider& collider);

  BulletShape(const EngineCollider& collider, const Measures& measures);
  btCollisionShape* Get() const { return shape_.get(); }
  // Pose of the shape's middle, relative to the collider's position and rotation.
  const btTransform& GetOffset() const { return offset_; }

 private:
  void MakeBox(Vector3 size, const Matrix& stretch);
  void MakeMesh(const MeshCollider& collider, const Matrix& stretch);

  std::unique_ptr<btTriangleMesh> triangles_;
  std::unique_ptr<btCollisionShape> shape_;
  btTransform offset_ = btTransform::getIdentity();
};

}  // namespace engine
