// The simulated pose of an object in fixed-point numbers, optionally relative to a parent. The simulation
// uses only this pose; the engine's float transform follows it for rendering.
#pragma once

#include "engine/World.h"
#include "math/LQuaternion.h"

namespace Lockstep::Collision {

using Math::LFloat;
using Math::LQuaternion;
using Math::LVector3;

class VTColliderProxy;

class VTTransform final : public engine::Component {
 public:
  enum class Space { World = 0, Self = 1 };

  static void Describe(engine::TypeBuilder<VTTransform>& type);

  // The rendered object moves smoothly to the simulated pose; if false it jumps there.
  bool IsInterpolate = true;
  // False while other code positions the rendered object.
  bool canSetPostion = true;
  // True while the object sits on another one: then `SimulatedPose` is that of the mount.
  bool isSeated = false;

  // The component of `object`, if it has a pose; otherwise null.
  static VTTransform* Of(const engine::Transform& object) {
    auto* const own = object.GetComponent<VTTransform>();
    return own && own->HasPose() ? own : nullptr;
  }

  // False until the object is first active, unless its pose is stored.
  bool HasPose() const { return serialized_; }
  LVector3 position() const {
    const VTTransform* parent = vtParent_.Get();
    return parent ? parent->position() + rotation() * localPosition_ * globalScale() : position_;
  }
  // With a parent, this also becomes the offset from it, so `position()` may return another value.
  void position(const LVector3& value) {
    position_ = localPosition_ = value;
    Moved();
  }
  LVector3 Pos3() const { return position(); }
  void Pos3(const LVector3& value) { position(value); }
  // The simulated position in single precision, for game rules that calculate in it. Don't take it from the
  // engine's transform, which lags behind.
  engine::Vector3 FloatPosition() const;

  LVector3 localPosition() const { return vtParent_ ? localPosition_ * scale() : localPosition_; }
  void localPosition(const LVector3& value) { localPosition_ = value; }

  LQuaternion rotation() const {
    const VTTransform* parent = vtParent_.Get();
    return parent ? parent->rotation() * localRotation_ : rotation_;
  }
  // Has no effect on an object with a parent.
  void rotation(const LQuaternion& value) { rotation_ = value; }
  const LQuaternion& localRotation() const { return localRotation_; }
  void localRotation(const LQuaternion& value) { localRotation_ = value; }

  LVector3 scale() const;
  void scale(const LVector3& value) { scale_ = value; }
  LVector3 globalScale() const;
  void globalScale(const LVector3& value) { lossyScale_ = value; }

  // The stored angle; rotating the object doesn't change it.
  LFloat deg() const { return degY_; }
  LVector3 forward() const { return rotation() * LVector3::forward; }
  LVector3 right() const { return rotation() * LVector3::right; }
  LVector3 up() const { return rotation() * LVector3::up; }
  LVector3 eulerAngles() const { return rotation().eulerAngles(); }

  // The parent is taken from the engine's hierarchy on creation and by Identity. Later changes of the
  // hierarchy are ignored.
  VTTransform* VTParent() const { return vtParent_.Get(); }
  void VTParent(VTTransform* parent) {
    vtParent_ = parent;
    Moved();
  }
  // Resets to the pose of the engine parent.
  void Identity();

  void LookAt(const LVector3& target) { Face(LQuaternion::LookAt(position(), target)); }
  void LookAt(const VTTransform& other) { LookAt(other.position()); }
  void LookRotation(const LVector3& dir) { Face(LQuaternion::LookRotation(dir)); }

  LVector3 TransformPoint(const LVector3& pos) const { return position() + rotation() * pos; }
  LVector3 TransformDirection(const LVector3& direction) const { return rotation() * direction; }
  LVector3 TransformVector(const LVector3& vector) const { return rotation() * vector; }

  // Has no effect on an object without a parent. Space::Self adds `translation` to the offset from the
  // parent. Space::World replaces the offset by `translation`, turned by the object's rotation.
  void Translate(const LVector3& translation, Space space = Space::Self);
  void Translate(LFloat x, LFloat y, LFloat z, Space space = Space::Self) { Translate({x, y, z}, space); }

  // Angles in degrees. Below a parent, Space::Self replaces the local rotation; Space::World has no effect.
  void Rotate(const LVector3& eulerAngles, Space space = Space::Self) {
    Turn(LQuaternion::Euler(eulerAngles), space);
  }
  void Rotate(LFloat xAngle, LFloat yAngle, LFloat zAngle, Space space = Space::Self) {
    Turn(LQuaternion::Euler(xAngle, yAngle, zAngle), space);
  }
  void Rotate(const LVector3& axis, LFloat angle, Space space = Space::Self) {
    Turn(LQuaternion::AngleAxis(angle, axis), space);
  }
  void RotateAround(const LVector3& axis, LFloat angle) { Rotate(axis, angle); }
  void RotateAround(const LVector3& point, const LVector3& axis, LFloat angle);

  void OnCreated() override;
  void OnFrame() override;

 private:
  friend class VTColliderProxy;

  LVector3 ScaleBelow(const LVector3& parentScale) const;
  void BindParent();
  void UpdateEditMode();
  void AlignmentTransform();
  void Face(const LQuaternion& value);
  void Turn(const LQuaternion& turn, Space space);
  // With a parent the position may change without a call of `Moved`.
  bool IsCarried() const { return vtParent_.WasSet(); }
  void Moved();

  bool initialized_ = false;
  // The pose was stored with the object; otherwise it is taken from the engine's transform once.
  bool serialized_ = false;
  LVector3 localPosition_;
  LQuaternion localRotation_ = LQuaternion::identity;
  LFloat degY_;
  // Pose of an object without a parent. With a parent only `scale_` is used, divided by the parent's scale.
  LVector3 position_;
  LQuaternion rotation_;
  LVector3 scale_ = LVector3::one;
  LVector3 lossyScale_ = LVector3::one;
  engine::Ref<VTTransform> vtParent_;

  // State of the rendered object's smooth movement.
  engine::Vector3 lastTargetPos_;
  float moveSpeed_ = 0;
  // The pose to which the rendered object was last set; avoids updates of scenery that never moves.
  struct Pose {
    LVector3 position;
    LQuaternion rotation;
    LVector3 scale;
    bool operator==(const Pose&) const = default;
  };
  Pose shown_;
  uint64_t shownVersion_ = 0;

  // This object's colliders, which are notified when it moves.
  std::vector<engine::Ref<VTColliderProxy>> colliders_;
};

}  // namespace Lockstep::Collision
