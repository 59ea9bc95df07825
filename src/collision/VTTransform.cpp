/*
 * Keeps an object's fixed-point pose and makes the engine's float transform follow it. OnCreated
 * binds the parent and, unless a pose is stored, takes one from the designed pose; from then on
 * OnFrame only carries the simulated pose over to the rendered object. Below a parent the world
 * pose is computed from the chain of parents at each call, otherwise the stored world fields
 * count. Moved touches the object's colliders.
 */
#include "collision/VTTransform.h"

#include "collision/DesignedPose.h"
#include "collision/SimulatedPose.h"
#include "collision/VTColliderProxy.h"
#include "core/FixedPointFields.h"
#include "math/LMathExtension.h"

namespace Lockstep::Collision {
namespace {

using Math::LMathExtension;

// Length of a simulated step in seconds. In each frame, however long, the rendered object moves as far as in
// 1/60 second.
constexpr float kStep = 0.049998f;
constexpr float DELTA_TIME = 0.016666f;
// Speed at which the rendered rotation follows, per second.
constexpr float DELTA_TIME_FACTOR = 20.0f;

}  // namespace

void VTTransform::Describe(engine::TypeBuilder<VTTransform>& type) {
  using Self = VTTransform;
  type.Base<Component>();
  type.Fields<&Self::IsInterpolate, &Self::canSetPostion>();
  type.Field("_localPosition", &Self::localPosition_);
  type.Field("_localRotation", &Self::localRotation_);
  type.Field("_degY", &Self::degY_);
  type.Field("_position", &Self::position_);
  type.Field("_rotation", &Self::rotation_);
  type.Field("_scale", &Self::scale_);
  type.Field("_lossyScale", &Self::lossyScale_);
  // Registered with the pose, because OnCreated would otherwise replace a stored pose by the
  // designed one.
  type.Field("_serialized", &Self::serialized_);
  type.Field("_vtParent", &Self::vtParent_);
}

engine::Vector3 VTTransform::FloatPosition() const {
  return LMathExtension::ToVector3(position());
}

LVector3 VTTransform::scale() const {
  const VTTransform* parent = vtParent_.Get();
  return parent ? ScaleBelow(parent->globalScale()) : scale_;
}

// Asks the parent only once: its globalScale walks up the whole hierarchy.
LVector3 VTTransform::globalScale() const {
  const VTTransform* parent = vtParent_.Get();
  if (!parent) return lossyScale_;
  const LVector3 parentScale = parent->globalScale();
  return parentScale * ScaleBelow(parentScale);
}

// With scale_ 6 and a parent's global scale of 2 this gives 3, and globalScale multiplies by 2
// again to return 6.
LVector3 VTTransform::ScaleBelow(const LVector3& parentScale) const {
  return {scale_.x / parentScale.x, scale_.y / parentScale.y, scale_.z / parentScale.z};
}

void VTTransform::BindParent() {
  const engine::Transform* parent = GetTransform().GetParent();
  // Only the direct parent is asked. If it has no VTTransform, this object counts as one without a
  // parent.
  vtParent_ = parent ? parent->GetComponent<VTTransform>() : nullptr;
}

void VTTransform::Identity() {
  BindParent();
  localPosition_ = position_ = LVector3::zero;
  localRotation_ = rotation_ = LQuaternion::identity;
  scale_ = lossyScale_ = LVector3::one;
  Moved();
}

void VTTransform::Translate(const LVector3& translation, Space space) {
  localPosition_ = space == Space::World ? rotation() * translation : localPosition() + translation;
}

// Turns the offset from `point` and adds it back, which keeps the distance. The object itself is
// then turned by the same angle.
void VTTransform::RotateAround(const LVector3& point, const LVector3& axis, LFloat angle) {
  position(point + LQuaternion::AngleAxis(angle, axis) * (position() - point));
  Rotate(axis, angle);
}

void VTTransform::Face(const LQuaternion& value) {
  rotation_ = value;
  if (vtParent_) localRotation_ = value;
}

void VTTransform::Turn(const LQuaternion& turn, Space space) {
  LQuaternion turned = space == Space::Self ? rotation() * turn : turn * rotation();
  // Products of rounded numbers drift away from unit length, and repeated turns would add up the
  // error.
  turned.Normalize();
  rotation_ = turned;
  if (space == Space::Self) localRotation_ = turn;
}

void VTTransform::Moved() {
  for (const auto& collider : colliders_) {
    if (collider) collider->Touch();
  }
}

void VTTransform::OnCreated() {
  if (initialized_) return;
  // Without an engine parent BindParent would clear vtParent_; skipping it keeps a parent that was
  // stored or set earlier.
  if (GetTransform().GetParent()) BindParent();
  if (!serialized_) UpdateEditMode();
  initialized_ = true;
  Moved();
}

// Sets the simulated pose from the designed one. Objects that are newer than their stage have only the
// engine's transform.
void VTTransform::UpdateEditMode() {
  const engine::Transform& from = GetTransform();
  const engine::LocalPose local = DesignedPose::GetLocal(from);
  localPosition_ = LMathExtension::ToLVector3(local.position);
  localRotation_ = LMathExtension::ToLQuaternion(local.rotation);
  scale_ = LMathExtension::ToLVector3(local.scale);
  // If an object further up is simulated, the rendered pose differs from the simulated one.
  const SimulatedPose inWorld(from);
  position_ = inWorld.GetPosition();
  rotation_ = inWorld.GetRotation();
  lossyScale_ = LMathExtension::ToLVector3(inWorld.GetFloatScale());
  serialized_ = true;
}

void VTTransform::OnFrame() {
  if (!canSetPostion) return;
  if (!IsInterpolate) {
    AlignmentTransform();
    return;
  }
  engine::Transform& rendered = GetTransform();
  // Share of the remaining angle to turn in this frame: 0.01 s * 20 = 0.2.
  const float turned = engine::Service<engine::World>().GetTime().delta * DELTA_TIME_FACTOR;
  rendered.SetRotation(
      engine::Quaternion::Slerp(rendered.GetRotation(), LMathExtension::ToQuaternion(rotation()), turned));
  rendered.SetLocalScale(LMathExtension::ToVector3(scale()));

  const engine::Vector3 from = rendered.GetPosition();
  const engine::Vector3 target = FloatPosition();
  const float distance = engine::Distance(from, target);
  // Already there; going on would divide by zero below.
  if (distance == 0) return;
  // The speed is set once per target, from the distance at that moment, and then stays while the
  // distance shrinks.
  if (lastTargetPos_ == engine::Vector3::Zero() || !(lastTargetPos_ == target)) {
    lastTargetPos_ = target;
    moveSpeed_ = distance / kStep;
  }
  // Covers a new distance evenly in three frames, since kStep is three times DELTA_TIME. From 3
  // units away the shares are 1/3, 1/2 and 1, which leave 2, 1 and 0 units.
  rendered.SetPosition(engine::Lerp(from, target, DELTA_TIME / (distance / moveSpeed_)));
}

void VTTransform::AlignmentTransform() {
  engine::Transform& rendered = GetTransform();
  const Pose pose{position(), rotation(), scale()};
  // The version also has to match: if other code has moved the rendered object, the pose is
  // written again although the simulated one is unchanged.
  if (pose == shown_ && rendered.GetPoseVersion() == shownVersion_) return;
  rendered.SetPosition(LMathExtension::ToVector3(pose.position));
  rendered.SetRotation(LMathExtension::ToQuaternion(pose.rotation));
  rendered.SetLocalScale(LMathExtension::ToVector3(pose.scale));
  shown_ = pose;
  // Read after the setters, so that their own changes don't count as foreign ones in the next
  // frame.
  shownVersion_ = rendered.GetPoseVersion();
}

}  // namespace Lockstep::Collision
