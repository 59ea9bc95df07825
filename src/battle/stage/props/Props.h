// Small objects of a scene. None of them is simulated.
#pragma once

#include "battle/fighters/Character.h"
#include "engine/scene/physics/Bodies.h"
#include "engine/scene/rendering/Material.h"

namespace battle {

// A sign whose shader animation restarts each time it is shown.
class BlockSign final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<BlockSign>& type) { type.Base<Component>(); }
  void OnCreated() override;
  void OnEnabled() override;

 private:
  engine::Ref<engine::Material> mat_;
};

// Marks its object as an obstacle box. Has no behaviour of its own.
class BlockBox final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<BlockBox>& type) { type.Base<Component>(); }
};

// Marks its object as a ball.
class Ball final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Ball>& type) { type.Base<Component>(); }
};

// A loose physics body. After 3 seconds at rest or below the ground it falls in again at a random place.
class PhysicsObject final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<PhysicsObject>& type) { type.Base<Component>(); }
  void OnStarted() override;
  void OnFrame() override;

 private:
  void NewPosition();
  engine::Ref<engine::Rigidbody> compRigidbody_;
  float idleTime_ = 0;
  float startY_ = 0;
};

// Maps action names to state names. Designers fill the table, and only scripts use it.
class BathStateProvider final : public engine::Component {
 public:
  struct Data {
    static void Describe(engine::TypeBuilder<Data>& type);
    std::string actionName;
    std::string stateName;
  };
  static void Describe(engine::TypeBuilder<BathStateProvider>& type);
  std::vector<Data> dictionary;

  std::string GetStateName(const std::string& actionName) const;
  std::string GetDefaultState() const;
};

// A character that doesn't fight. Enters its initial state when it is spawned: rooms step only fighters.
class NPC final : public Character {
 public:
  static void Describe(engine::TypeBuilder<NPC>& type) { type.Base<Character>(); }
  void OnSpawned(engine::ObjectPool& pool) override;
};

}  // namespace battle
