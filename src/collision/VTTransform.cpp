#include "collision/VTTransform.h"

#include "collision/VTColliderProxy.h"
#include "core/FixedPointFields.h"
#include "math/LMathExtension.h"

namespace Lockstep::Collision {
namespace {

using Math::LMathExtension;

// A simulated step lasts 50 ms; the follow covers its way in steps of a 60th second, whatever a frame takes.
constexpr float kStep = 0.049998f;
constexpr float DELTA_TIME = 0.016666f;
// How fast the rendered rotation follows, a second.
constexpr float DELTA_TIME_FACTOR = 20.0f;

}  // namespace

void VTTransform::Describe(engine::TypeBuilder<VTTransform>& type) {
  type.Name("Lockstep.Collision.VTTransform").Base<Component>();
  type.Field("IsInterpolate", &VTTransform::IsInterpolate);
  type.Field("canSetPostion", &VTTransform::canSetPostion);
  type.Field("_localPosition", &VTTransform::_localPosition);
  type.Field("_localRotation", &VTTransform::_localRotation);
  type.Field("_degY", &VTTransform::_degY);
  type.Field("_position", &VTTransform::_position);
  type.Field("_rotation", &VTTransform::_rotation);
  type.Field("_scale", &VTTransform::_scale);
  type.Field("_lossyScale", &VTTransform::_lossyScale);
  type.Field("_serialized", &VTTransform::_serialized);
  type.Field("_vtParent", &VTTransform::_vtParent);
}

engine::Vector3 VTTransform::FloatPosition() const {
  return LMathExtension::ToVector3(position());
}

LVector3 VTTransform::scale() const {
  const VTTransform* parent = _vtParent.Get();
  return parent ? ScaleBelow(parent->globalScale()) : _scale;
}

// Asks the parent once: its scale takes the whole way up.
LVector3 VTTransform::globalScale() const {
  const VTTransform* parent = _vtParent.Get();
  if (!parent) return _lossyScale;
  const LVector3 parentScale = parent->globalScale();
  return parentScale * ScaleBelow(parentScale);
}

LVector3 VTTransform::ScaleBelow(const LVector3& parentScale) const {
  return {_scale.x / parentScale.x, _scale.y / parentScale.y, _scale.z / parentScale.z};
}

void VTTransform::BindParent() {
  const engine::Transform* parent = GetTransform().GetParent();
  _vtParent = parent ? parent->GetComponent<VTTransform>() : nullptr;
}

void VTTransform::Identity() {
  BindParent();
  _localPosition = _position = LVector3::zero;
  _localRotation = _rotation = LQuaternion::identity;
  _scale = _lossyScale = LVector3::one;
  Moved();
}

void VTTransform::Translate(const LVector3& translation, Space space) {
  _localPosition = space == Space::World ? rotation() * translation : localPosition() + translation;
}

void VTTransform::RotateAround(const LVector3& point, const LVector3& axis, LFloat angle) {
  position(point + LQuaternion::AngleAxis(angle, axis) * (position() - point));
  Rotate(axis, angle);
}

void VTTransform::Face(const LQuaternion& value) {
  _rotation = value;
  if (_vtParent) _localRotation = value;
}

void VTTransform::Turn(const LQuaternion& turn, Space space) {
  LQuaternion turned = space == Space::Self ? rotation() * turn : turn * rotation();
  turned.Normalize();
  _rotation = turned;
  if (space == Space::Self) _localRotation = turn;
}

void VTTransform::Moved() {
  for (const auto& collider : colliders_) {
    if (collider) collider->Touch();
  }
}

void VTTransform::OnCreated() {
  if (initialized) return;
  if (GetTransform().GetParent()) BindParent();
  if (!_serialized) UpdateEditMode();
  initialized = true;
  Moved();
}

// Takes over the pose that the object was placed at.
void VTTransform::UpdateEditMode() {
  const engine::Transform& from = GetTransform();
  _localPosition = LMathExtension::ToLVector3(from.GetLocalPosition());
  _localRotation = LMathExtension::ToLQuaternion(from.GetLocalRotation());
  _position = LMathExtension::ToLVector3(from.GetPosition());
  _rotation = LMathExtension::ToLQuaternion(from.GetRotation());
  _scale = LMathExtension::ToLVector3(from.GetLocalScale());
  _lossyScale = LMathExtension::ToLVector3(from.GetLossyScale());
  _serialized = true;
}

void VTTransform::OnFrame() {
  if (!canSetPostion) return;
  if (!IsInterpolate) {
    AlignmentTransform();
    return;
  }
  engine::Transform& rendered = GetTransform();
  const float turned = engine::World::Get().GetTime().delta * DELTA_TIME_FACTOR;
  rendered.SetRotation(
      engine::Quaternion::Slerp(rendered.GetRotation(), LMathExtension::ToQuaternion(rotation()), turned));
  rendered.SetLocalScale(LMathExtension::ToVector3(scale()));

  const engine::Vector3 from = rendered.GetPosition();
  const engine::Vector3 target = FloatPosition();
  const float distance = engine::Distance(from, target);
  if (distance == 0) return;
  if (lastTargetPos == engine::Vector3::Zero() || !(lastTargetPos == target)) {
    lastTargetPos = target;
    moveSpeed = distance / kStep;
  }
  rendered.SetPosition(engine::Lerp(from, target, DELTA_TIME / (distance / moveSpeed)));
}

void VTTransform::AlignmentTransform() {
  engine::Transform& rendered = GetTransform();
  const Pose pose{position(), rotation(), scale()};
  if (pose == shown_ && rendered.GetPoseVersion() == shownVersion_) return;
  rendered.SetPosition(LMathExtension::ToVector3(pose.position));
  rendered.SetRotation(LMathExtension::ToQuaternion(pose.rotation));
  rendered.SetLocalScale(LMathExtension::ToVector3(pose.scale));
  shown_ = pose;
  shownVersion_ = rendered.GetPoseVersion();
}

}  // namespace Lockstep::Collision
