// Runs the engine's physics while it exists: bodies fall, triggers report, and rays, clicks and character
// controllers meet colliders. One is enough for the program.
#pragma once

#include <memory>

#include "engine/scene/physics/Physics.h"

namespace engine {

class BulletWorld;

class PhysicsStep final : public Component {
 public:
  static void Describe(TypeBuilder<PhysicsStep>& type);
  PhysicsStep();
  ~PhysicsStep() override;
  void OnCreated() override;
  void OnFixedStep() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  std::unique_ptr<BulletWorld> world_;
};

}  // namespace engine
