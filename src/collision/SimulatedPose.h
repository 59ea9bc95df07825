// Where an object stands in the simulation. The engine's transform glides behind by the frame rate, for a
// simulated object and for all below it, so that nothing in a tick may ask it.
#pragma once

#include "collision/VTTransform.h"

namespace Lockstep::Collision {

class SimulatedPose {
 public:
  // From the nearest VTTransform at or above the object, with the offsets below that one. Without any, the
  // object stands where designers put it. Good for the current call.
  explicit SimulatedPose(const engine::Transform& object);

  // To the bit those of the object's own VTTransform, if it has one.
  LVector3 GetPosition() const;
  LQuaternion GetRotation() const;
  LVector3 GetForward() const;

  // For rules that compare in single precision.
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
