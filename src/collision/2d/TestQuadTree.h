// Fills a 2D collision world with colliders of random shapes, for demonstrations. Each has a scene object
// that wanders about; the colliders themselves stay where they were put.
#pragma once

#include "collision/2d/CollisionSystem.h"
#include "engine/World.h"
#include "engine/stage/rendering/Renderer.h"

namespace collision {

class TestQuadTree final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<TestQuadTree>& type);

  // Of the world's trees.
  engine::Vector3 pos;
  float worldSize = 150;
  float minNodeSize = 1;
  float loosenessval = 1.25f;
  // Of the `count` colliders this part is on layer 2, as many on layer 1, and the rest, static, on layer 0.
  float percent = 0.1f;
  int32_t count = 100;

  Lockstep::Collision2D::CollisionSystem collisionSystem;

  void OnStarted() override;
  void OnFrame() override { collisionSystem.DoUpdate(); }

 private:
  using ColliderProxy = Lockstep::Collision2D::ColliderProxy;
  using ColliderPrefab = Lockstep::Collision2D::ColliderPrefab;

  // What the object shows: the collider's outline, upright.
  void ShowShape(engine::SceneObject& object, const Lockstep::Collision2D::CBaseShape& shape);
  float HalfWorldSize() const { return worldSize * 0.5f - 5; }
  void MakePrefabs();
  std::shared_ptr<ColliderProxy> CreateType(int32_t layerType, bool isStatic);

  std::vector<std::shared_ptr<const ColliderPrefab>> prefabs_;
  std::unique_ptr<engine::Mesh> cylinder_;
  std::unique_ptr<engine::Mesh> cube_;
  std::unique_ptr<engine::Material> material_;
};

}  // namespace collision
