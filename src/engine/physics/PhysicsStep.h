// Runs the engine's physics as long as this component exists: moves bodies, reports triggers and clicks, and
// finds colliders for ray casts and character controllers. The program needs only one.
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
