#include "collision/SimulatedPose.h"

#include "collision/DesignedPose.h"
#include "math/LMathExtension.h"

namespace Lockstep::Collision {

using Math::LMathExtension;

SimulatedPose::SimulatedPose(const engine::Transform& object) : own_(object.GetComponent<VTTransform>()) {
  if (own_ && !own_->HasPose()) own_ = nullptr;
  if (own_) {
    rotation_ = LMathExtension::ToQuaternion(own_->rotation());
    scale_ = LMathExtension::ToVector3(own_->globalScale());
    toWorld_ = engine::Matrix::Pose(own_->FloatPosition(), rotation_, scale_);
    return;
  }
  const DesignedPose* const designed = DesignedPose::Of(object);
  rotation_ = designed ? designed->GetLocalRotation() : object.GetLocalRotation();
  scale_ = designed ? designed->GetLocalScale() : object.GetLocalScale();
  toWorld_ = engine::Matrix::Pose(designed ? designed->GetLocalPosition() : object.GetLocalPosition(),
                                  rotation_, scale_);
  if (const engine::Transform* const parent = object.GetParent()) {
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
