// The pool of a battle's attack boxes. The room calls Init and Uninit.
#pragma once

#include "engine/ObjectPool.h"

namespace battle {

class AttackBoxPool {
 public:
  static constexpr int32_t PRELOAD_COUNT = 50;

  static void Init(engine::ObjectPool& pool);
  static void Uninit();
  // Null without a pool or template.
  static engine::SceneObject* SpawnAttackBoxCube();
  static engine::SceneObject* SpawnAttackBoxSphere();
  static void UnspawnAttackBox(engine::SceneObject& box);

 private:
  static inline engine::Ref<engine::ObjectPool> pool_;
};

}  // namespace battle
