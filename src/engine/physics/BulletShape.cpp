/*
 * Turns a collider into a Bullet shape with its scale and skew already applied, so that only a
 * position and a rotation remain to be set outside. Measure boils a collider down to comparable
 * values, and the constructor builds from those values and the collider together, so the collider
 * must not change between the two calls. A collider that yields no geometry still gets an empty
 * shape.
 */
#include "engine/physics/BulletShape.h"

#include <algorithm>
#include <bit>
#include <span>
#include <vector>

namespace engine {
namespace {

// Smallest size of a shape in any direction, so that no shape is flat or empty.
constexpr float kSmallest = 1e-4f;

// Mirrored and zero values both become usable sizes: {-2, 0, 1} gives {2, 0.0001, 1}.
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
  // Bullet counts only the straight part of a capsule as its height, without the round ends. A
  // radius of 0.5 and a height of 2 leave 1 between them; a height below the diameter leaves 0,
  // which is a sphere.
  const float middle = std::max(capsule.height * along[capsule.axis] - 2 * radius, 0.0f);
  if (capsule.axis == 0) return std::make_unique<btCapsuleShapeX>(radius, middle);
  if (capsule.axis == 2) return std::make_unique<btCapsuleShapeZ>(radius, middle);
  return std::make_unique<btCapsuleShape>(radius, middle);
}

bool IsDiagonal(const Matrix& m) {
  return m.x.y == 0 && m.x.z == 0 && m.y.x == 0 && m.y.z == 0 && m.z.x == 0 && m.z.y == 0;
}

Matrix Scaling(Vector3 scale) {
  return Matrix::Pose({}, {}, scale);
}

// Returns how the transform and its parents scale and skew what hangs on it, along its own axes. Stays
// exactly equal while an object turns whose parents aren't scaled unevenly.
Matrix GetStretch(const Transform& at) {
  const Transform* const parent = at.GetParent();
  if (!parent) return Scaling(at.GetLocalScale());
  const Matrix above = GetStretch(*parent);
  // Even scaling is the same in every direction, so the local rotation can be left out. This keeps
  // rounding errors out of the result, which could otherwise differ after a turn and force a new
  // shape.
  if (IsDiagonal(above) && above.x.x == above.y.y && above.y.y == above.z.z)
    return Scaling(at.GetLocalScale() * above.x.x);
  const Quaternion rotation = at.GetLocalRotation();
  if (rotation == Quaternion()) return above * Scaling(at.GetLocalScale());
  // Turns from the object's own axes into the parent's, applies the parent's stretch there and
  // turns back.
  return Matrix::Pose({}, rotation.Inverse(), Vector3::One()) * above *
         Matrix::Pose({}, rotation, at.GetLocalScale());
}

std::unique_ptr<btCollisionShape> MakeHull(std::span<const Vector3> points, const Matrix& stretch) {
  auto hull = std::make_unique<btConvexHullShape>();
  for (const Vector3& point : points) hull->addPoint(ToBullet(stretch.Direction(point)), false);
  hull->recalcLocalAabb();
  return hull;
}

}  // namespace

bool BulletShape::Measures::operator==(const Measures& other) const {
  // The cast compiles only while a Matrix is exactly 12 floats. They are compared as floats, so 0
  // equals -0, and a NaN makes measures differ even from themselves.
  const auto numbers = [](const Matrix& m) { return std::bit_cast<std::array<float, 12>>(m); };
  return numbers(stretch) == numbers(other.stretch) && sizes == other.sizes && mesh == other.mesh &&
         version == other.version;
}

BulletShape::Measures BulletShape::Measure(const EngineCollider& collider) {
  Measures measures;
  size_t next = 0;
  // Writes to the next slot without a range check, so a collider may add at most the seven values
  // that sizes holds. Box and capsule use six; unused slots stay 0.
  const auto add = [&](float value) { measures.sizes[next++] = value; };
  const auto addVector = [&](Vector3 v) {
    add(v.x);
    add(v.y);
    add(v.z);
  };
  measures.stretch = GetStretch(collider.GetTransform());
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
  const Matrix& stretch = measures.stretch;
  // Round shapes stay round: only their size follows an uneven scale.
  const Vector3 scale = Positive({stretch.x.Length(), stretch.y.Length(), stretch.z.Length()});
  Vector3 center;
  if (const auto* const box = dynamic_cast<const BoxCollider*>(&collider)) {
    center = box->center;
    MakeBox(box->size, stretch);
  } else if (const auto* const sphere = dynamic_cast<const SphereCollider*>(&collider)) {
    center = sphere->center;
    // A sphere takes the largest of the three scales: radius 0.5 under {1, 2, 3} becomes 1.5.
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
    MakeMesh(*mesh, stretch);
  }
  if (!shape_) shape_ = std::make_unique<btEmptyShape>();
  // The center is stretched like the shape but not rotated: the collider's rotation comes in when
  // the offset is multiplied onto its pose.
  offset_.setOrigin(ToBullet(stretch.Direction(center)));
}

void BulletShape::MakeBox(Vector3 size, const Matrix& stretch) {
  if (IsDiagonal(stretch)) {
    const Vector3 scale{stretch.x.x, stretch.y.y, stretch.z.z};
    shape_ = std::make_unique<btBoxShape>(ToBullet(Positive(size.Scale(scale) * 0.5f)));
    return;
  }
  // An uneven scale above a rotated object skews the box, which btBoxShape can't express, so the
  // eight corners become a hull.
  const Vector3 half = Positive(size * 0.5f);
  std::vector<Vector3> corners;
  for (const float x : {-half.x, half.x}) {
    for (const float y : {-half.y, half.y}) {
      for (const float z : {-half.z, half.z}) corners.push_back({x, y, z});
    }
  }
  shape_ = MakeHull(corners, stretch);
}

void BulletShape::MakeMesh(const MeshCollider& collider, const Matrix& stretch) {
  if (!collider.sharedMesh) return;
  const MeshData& data = collider.sharedMesh->GetData();
  if (data.vertices.empty()) return;
  if (collider.convex) {
    shape_ = MakeHull(data.vertices, stretch);
    return;
  }
  const auto at = [&](uint32_t index) { return ToBullet(stretch.Direction(data.vertices[index])); };
  // Bullet's mesh shape keeps a pointer to these triangles instead of a copy, so they live in a
  // member that is declared before shape_ and destroyed after it.
  triangles_ = std::make_unique<btTriangleMesh>();
  for (const auto& list : data.triangles) {
    // Stops before an incomplete triangle: 7 indices give two triangles.
    for (size_t i = 0; i + 2 < list.size(); i += 3)
      triangles_->addTriangle(at(list[i]), at(list[i + 1]), at(list[i + 2]));
  }
  if (triangles_->getNumTriangles() > 0)
    shape_ = std::make_unique<btBvhTriangleMeshShape>(triangles_.get(), true);
}

}  // namespace engine
