/*
 * Finds the `VTTransform` that governs an object or, without one, composes the object's designed
 * local pose with the pose of its parent, and so on upwards. `own_` is set only in the first case.
 * It decides whether the getters for fixed-point values return those of the `VTTransform`
 * unchanged or convert the composed floats.
 */
#include "collision/SimulatedPose.h"

#include "collision/DesignedPose.h"
#include "math/LMathExtension.h"

namespace Lockstep::Collision {

using Math::LMathExtension;

namespace {

// The pose that the simulation moves; null for an object without one. That of a rider is the mount's, as
// animations move the seat.
const VTTransform* FindOwn(const engine::Transform& object) {
  const VTTransform* const own = VTTransform::Of(object);
  const bool isSeated = own && own->isSeated;
  for (const engine::Transform* at = isSeated ? object.GetParent() : nullptr; at; at = at->GetParent()) {
    const VTTransform* const mount = VTTransform::Of(*at);
    if (mount && !mount->isSeated) return mount;
  }
  // Also reached by a seated object without an unseated `VTTransform` above it, which then keeps
  // its own.
  return own;
}

}  // namespace

SimulatedPose::SimulatedPose(const engine::Transform& object) : own_(FindOwn(object)) {
  if (own_) {
    rotation_ = LMathExtension::ToQuaternion(own_->rotation());
    scale_ = LMathExtension::ToVector3(own_->globalScale());
    toWorld_ = engine::Matrix::Pose(own_->FloatPosition(), rotation_, scale_);
    return;
  }
  const engine::LocalPose local = DesignedPose::GetLocal(object);
  rotation_ = local.rotation;
  scale_ = local.scale;
  toWorld_ = engine::Matrix::Pose(local.position, rotation_, scale_);
  if (const engine::Transform* const parent = object.GetParent()) {
    // The parent follows the same rules, so something attached to a rider is placed relative to
    // the mount's pose.
    const SimulatedPose above(*parent);
    rotation_ = above.rotation_ * rotation_;
    scale_ = above.scale_.Scale(scale_);
    toWorld_ = above.toWorld_ * toWorld_;
  }
}

LVector3 SimulatedPose::GetPosition() const {
  return own_ ? own_->position() : LMathExtension::ToLVector3(toWorld_.t);
}

LQuaternion SimulatedPose::GetRotation() const {
  return own_ ? own_->rotation() : LMathExtension::ToLQuaternion(rotation_);
}

LVector3 SimulatedPose::GetForward() const {
  return own_ ? own_->forward() : LMathExtension::ToLVector3(rotation_ * engine::Vector3::Forward());
}

}  // namespace Lockstep::Collision
