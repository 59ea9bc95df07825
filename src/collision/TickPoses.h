// Lets scripts read and set simulated poses while a tick runs. Cameras and avatars on pages stay where they
// are drawn.
#pragma once

#include "engine/ScriptedPose.h"

namespace Lockstep::Collision {

class TickPoses final : public engine::SimulatedPoses {
 public:
  static const TickPoses instance;

  std::optional<engine::WorldPose> GetInWorld(const engine::Transform& object) const override;
  std::optional<engine::LocalPose> GetLocal(const engine::Transform& object) const override;
  // The object is drawn there at once. Keeps the simulated scale of an object with a VTTransform.
  bool Place(engine::Transform& object, const engine::ScriptedPose& pose) const override;
  bool SetParent(engine::Transform& object, engine::Transform* parent, bool keepWorldPose) const override;

  // Call it when scripts have placed an object where it is drawn, on all devices alike: `DesignedPose`
  // follows.
  static void Follow(const engine::Transform& object, const engine::ScriptedPose& pose);
};

}  // namespace Lockstep::Collision
