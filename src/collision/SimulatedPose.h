// Pose of any object in the simulation. Ticks must read this instead of the engine's transform: that of a
// simulated object and its children lags behind, depending on the frame rate.
#pragma once

#include "collision/VTTransform.h"

namespace Lockstep::Collision {

class SimulatedPose {
 public:
  // Computed from the nearest VTTransform at or above the object and the local poses below it, for objects of
  // the stage as `DesignedPose` keeps them. Don't keep the result: it doesn't follow the object.
  explicit SimulatedPose(const engine::Transform& object);

  // The values equal those of the object's own VTTransform, if it has one. A rider's are those of the mount.
  LVector3 GetPosition() const;
  LQuaternion GetRotation() const;
  LVector3 GetForward() const;

  // The same pose in single precision, for game rules that calculate in it.
  engine::Vector3 GetFloatPosition() const { return toWorld_.t; }
  engine::Quaternion GetFloatRotation() const { return rotation_; }
  engine::Vector3 GetFloatScale() const { return scale_; }
  const engine::Matrix& GetLocalToWorld() const { return toWorld_; }

 private:
  const VTTransform* own_;
  engine::Matrix toWorld_;
  engine::Quaternion rotation_;
  engine::Vector3 scale_;
};

}  // namespace Lockstep::Collision
