#include "engine/physics/BulletShape.h"

#include <algorithm>

namespace engine {
namespace {

// Smallest size of a shape in any direction, so that no shape is flat or empty.
constexpr float kSmallest = 1e-4f;

Vector3 Positive(Vector3 v) {
  return {std::max(std::abs(v.x), kSmallest), std::max(std::abs(v.y), kSmallest),
          std::max(std::abs(v.z), kSmallest)};
}

struct CapsuleSize {
  Vector3 center;
  float radius, height;
  int32_t axis;
};

std::unique_ptr<btCollisionShape> MakeCapsule(const CapsuleSize& capsule, Vector3 scale) {
  const float along[] = {scale.x, scale.y, scale.z};
  const float across = std::max(along[(capsule.axis + 1) % 3], along[(capsule.axis + 2) % 3]);
  const float radius = std::max(capsule.radius * across, kSmallest);
  const float middle = std::max(capsule.height * along[capsule.axis] - 2 * radius, 0.0f);
  if (capsule.axis == 0) return std::make_unique<btCapsuleShapeX>(radius, middle);
  if (capsule.axis == 2) return std::make_unique<btCapsuleShapeZ>(radius, middle);
  return std::make_unique<btCapsuleShape>(radius, middle);
}

}  // namespace

BulletShape::Measures BulletShape::Measure(const EngineCollider& collider) {
  Measures measures;
  size_t next = 0;
  const auto add = [&](float value) { measures.sizes[next++] = value; };
  const auto addVector = [&](Vector3 v) {
    add(v.x);
    add(v.y);
    add(v.z);
  };
  addVector(collider.GetTransform().GetLossyScale());
  if (const auto* const box = dynamic_cast<const BoxCollider*>(&collider)) {
    addVector(box->center);
    addVector(box->size);
  } else if (const auto* const sphere = dynamic_cast<const SphereCollider*>(&collider)) {
    addVector(sphere->center);
    add(sphere->radius);
  } else if (const auto* const capsule = dynamic_cast<const CapsuleCollider*>(&collider)) {
    addVector(capsule->center);
    add(capsule->radius);
    add(capsule->height);
    add(static_cast<float>(capsule->direction));
  } else if (const auto* const walker = dynamic_cast<const CharacterController*>(&collider)) {
    addVector(walker->center);
    add(walker->radius);
    add(walker->height);
  } else if (const auto* const mesh = dynamic_cast<const MeshCollider*>(&collider)) {
    add(mesh->convex ? 1.0f : 0.0f);
    measures.mesh = mesh->sharedMesh.Get();
    measures.version = measures.mesh ? measures.mesh->GetVersion() : 0;
  }
  return measures;
}

BulletShape::BulletShape(const EngineCollider& collider, const Measures& measures) {
  const Vector3 signs{measures.sizes[0], measures.sizes[1], measures.sizes[2]};
  const Vector3 scale = Positive(signs);
  Vector3 center;
  if (const auto* const box = dynamic_cast<const BoxCollider*>(&collider)) {
    center = box->center;
    shape_ = std::make_unique<btBoxShape>(ToBullet(Positive(box->size.Scale(scale) * 0.5f)));
  } else if (const auto* const sphere = dynamic_cast<const SphereCollider*>(&collider)) {
    center = sphere->center;
    shape_ = std::make_unique<btSphereShape>(
        std::max(sphere->radius * std::max({scale.x, scale.y, scale.z}), kSmallest));
  } else if (const auto* const capsule = dynamic_cast<const CapsuleCollider*>(&collider)) {
    center = capsule->center;
    shape_ = MakeCapsule({center, capsule->radius, capsule->height, static_cast<int32_t>(capsule->direction)},
                         scale);
  } else if (const auto* const walker = dynamic_cast<const CharacterController*>(&collider)) {
    center = walker->center;
    shape_ = MakeCapsule({center, walker->radius, walker->height, 1}, scale);
  } else if (const auto* const mesh = dynamic_cast<const MeshCollider*>(&collider)) {
    MakeMesh(*mesh, signs);
  }
  if (!shape_) shape_ = std::make_unique<btEmptyShape>();
  offset_.setOrigin(ToBullet(center.Scale(signs)));
}

void BulletShape::MakeMesh(const MeshCollider& collider, Vector3 scale) {
  if (!collider.sharedMesh) return;
  const MeshData& data = collider.sharedMesh->GetData();
  if (data.vertices.empty()) return;
  const auto at = [&](uint32_t index) { return ToBullet(data.vertices[index].Scale(scale)); };
  if (collider.convex) {
    auto hull = std::make_unique<btConvexHullShape>();
    for (uint32_t i = 0; i < data.vertices.size(); ++i) hull->addPoint(at(i), false);
    hull->recalcLocalAabb();
    shape_ = std::move(hull);
    return;
  }
  triangles_ = std::make_unique<btTriangleMesh>();
  for (const auto& list : data.triangles) {
    for (size_t i = 0; i + 2 < list.size(); i += 3)
      triangles_->addTriangle(at(list[i]), at(list[i + 1]), at(list[i + 2]));
  }
  if (triangles_->getNumTriangles() > 0)
    shape_ = std::make_unique<btBvhTriangleMeshShape>(triangles_.get(), true);
}

}  // namespace engine
