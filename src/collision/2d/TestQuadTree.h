// For demonstrations: fills a 2D collision world with colliders of random shapes. Each has a moving scene
// object, but the colliders themselves stay in place.
#pragma once

#include "collision/2d/CollisionSystem.h"
#include "engine/World.h"
#include "engine/scene/rendering/Renderer.h"

namespace collision {

class TestQuadTree final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<TestQuadTree>& type);

  // Settings of the world's trees.
  engine::Vector3 pos;
  float worldSize = 150;
  float minNodeSize = 1;
  float loosenessval = 1.25f;
  // Of `count` colliders, this part is on layer 2, the same number on layer 1, and the rest, which is static,
  // on layer 0.
  float percent = 0.1f;
  int32_t count = 100;

  Lockstep::Collision2D::CollisionSystem collisionSystem;

  void OnStarted() override;
  void OnFrame() override { collisionSystem.DoUpdate(); }

 private:
  using ColliderProxy = Lockstep::Collision2D::ColliderProxy;
  using ColliderPrefab = Lockstep::Collision2D::ColliderPrefab;

  // Adds a mesh with the collider's outline to the object.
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
