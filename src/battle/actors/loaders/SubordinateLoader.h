// Spawns followers around a character, one after the other, and removes them with it.
#pragma once

#include "battle/fighters/Character.h"
#include "engine/LifeRef.h"

namespace battle {

class SubordinateLoader final : public engine::Component {
 public:
  struct SubordinateContext {
    static void Describe(engine::TypeBuilder<SubordinateContext>& type);
    engine::Ref<engine::SceneObject> prefab;
    engine::Vector3 bornOffset;    // in the superior's local coordinates
    engine::Vector3 bornRotation;  // degrees, added to the superior's rotation
  };

  static void Describe(engine::TypeBuilder<SubordinateLoader>& type);

  // Set by designers.
  std::vector<SubordinateContext> subordiantes;
  float spawnInterval = 1;  // seconds

  void OnStarted() override;
  void OnSpawned(engine::ObjectPool& pool) override;
  void OnDespawned(engine::ObjectPool& pool) override;

 private:
  void Begin();
  void SpawnOne(const SubordinateContext& sub);

  engine::LifeRef<Character> superior_;
  std::vector<engine::LifeRef<engine::SceneObject>> trList_;  // followers that are in the battle now
};

}  // namespace battle
