/*
 * Turns the press and drags of one finger into an axis. The press and drag events store the touch
 * as a point in the world; `OnLateFrame` then computes the axis from it and reports changes
 * through `OnMoveStart`, `OnMove` and `OnMoveEnd`. A normal release ends in `Stop`, a lost or
 * cancelled touch in `Cancel`. `finger_` names the finger that owns the stick, and events of
 * others are ignored while that finger is known.
 */
#include "interface/controls/UIJoystick.h"

#include "engine/SceneObject.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/ui/input/PointerCamera.h"
#include "engine/ui/input/Pointers.h"

namespace interface {

using engine::Service;
using engine::Vector2;
using engine::Vector3;
using engine::ui::Pointer;
using engine::ui::Pointers;

namespace {

int32_t CurrentFinger() {
  const Pointer* const pointer = Service<Pointers>().GetCurrent();
  return pointer ? pointer->id : Pointer::kMouse;
}

}  // namespace

void UIJoystick::Describe(engine::TypeBuilder<UIJoystick>& type) {
  using Self = UIJoystick;
  type.Base<Component>()
      .Fields<&Self::mode, &Self::joystick, &Self::thumb, &Self::fixedCenter, &Self::joystickRadius,
              &Self::baseFollowSpeed, &Self::baseFollowDistance>();
  type.Properties<&Self::isValid>().Methods<&Self::SetMode, &Self::Stop, &Self::OnPress, &Self::OnDrag>();
}

void UIJoystick::OnCreated() {
  // The radius must be positive because `UpdateJoystick` divides by it. The event functions do
  // nothing on an invalid stick.
  isValid_ = joystick && thumb && joystickRadius > 0;
  if (!isValid_) return;
  joystickVec_ = joystick->GetPosition();
  // `GetTouchPos` turns screen points into points on this plane, which runs through the stick at
  // right angles to the z axis.
  plane_ = Plane::Through(GetTransform().GetPosition(), {0, 0, -1});
  joyTweener_ = joystick->GetComponent<engine::ui::Tweener>();
  Init();
}

void UIJoystick::SetMode(Mode value) {
  mode = value;
  if (!isValid_) return;
  joystick->GetSceneObject().SetActive(true);
  SetJoyReleased(true);
}

// Plays the stick's tween when the finger is lifted. A press resets the tween and stops it.
void UIJoystick::SetJoyReleased(bool released) {
  if (!joyTweener_) return;
  joyTweener_->ResetToBeginning();
  if (released) {
    joyTweener_->PlayForward();
  } else {
    joyTweener_->SetEnabled(false);
  }
}

// ---- The finger

bool UIJoystick::IsOtherFinger(int32_t finger) const {
  // An owner that `Pointers` no longer knows doesn't block: another finger may then take the
  // stick.
  return finger_ && *finger_ != finger && Service<Pointers>().Find(*finger_);
}

// Cancels the press if its finger is no longer on the screen. The stick may not have learned of the release:
// the object that forwards touches to it can be hidden before.
void UIJoystick::NoticeLostFinger() {
  const Pointer* const pointer = finger_ ? Service<Pointers>().Find(*finger_) : nullptr;
  if (!finger_ || (pointer && pointer->down)) return;
  finger_.reset();
  Cancel();
}

void UIJoystick::OnPress(bool pressed) {
  const int32_t finger = CurrentFinger();
  if (!isValid_ || IsOtherFinger(finger)) return;
  // A release gives up the stick before anything reacts to it, so the next press of any finger is
  // accepted.
  finger_ = pressed ? std::optional(finger) : std::nullopt;
  Pointer* const pointer = Service<Pointers>().GetCurrent();
  if (pointer && pressed) pointer->dragsAtOnce = true;
  // A cancelled touch casts no skill and releases no charge.
  if (pointer && !pressed && pointer->cancelled) return Cancel();
  OnPressed(pressed);
}

void UIJoystick::OnDrag(Vector2) {
  if (isValid_ && !IsOtherFinger(CurrentFinger())) OnDragged();
}

engine::Camera* UIJoystick::chachedCamera() {
  if (!camera_) camera_ = engine::Camera::FindForLayer(GetSceneObject().GetLayer());
  return camera_.Get();
}

std::optional<Vector3> UIJoystick::GetTouchPos() {
  const engine::Camera* const camera = chachedCamera();
  if (!camera) return {};
  return plane_.Meet(camera->ScreenPointToRay(Service<Pointers>().GetPosition()));
}

void UIJoystick::OnPressed(bool pressed) {
  if (!pressed) return Stop();
  const std::optional<Vector3> touch = GetTouchPos();
  // Without a point on the plane the press doesn't start the stick.
  if (!touch) return;
  touchPos_ = joystickVec_ = *touch;
  isStarted_ = true;
  axis_ = {};
  thumb->SetLocalPosition({});
  // A fixed pad may be pressed away from its center, so it acts at once. In the other modes the
  // center jumps to the finger, and a drag must first leave the tap radius.
  isTouching_ = mode == Mode::Fixed;
  if (mode != Mode::Fixed) {
    joystick->GetSceneObject().SetActive(true);
    joystick->SetPosition(touchPos_);
  }
  SetJoyReleased(false);
}

void UIJoystick::OnDragged() {
  if (!isStarted_) return;
  const std::optional<Vector3> touch = GetTouchPos();
  // With a tap radius of 0.2 and a `joystickRadius` of 0.5, a drag of less than 0.1 units is still
  // a tap. Once `isTouching_` is true the limit no longer applies, so the finger can go back to
  // the center.
  if (!isTouching_ && touch && (*touch - joystickVec_).Length() < GetTapRadius() * joystickRadius) return;
  isTouching_ = touch.has_value();
  touchPos_ = touch.value_or(Vector3());
}

// ---- The axis

void UIJoystick::OnLateFrame() {
  NoticeLostFinger();
  if (!isValid_ || !joystick || !thumb) return;
  if (mode == Mode::Fixed) ReturnPad();
  if (isStarted_ && isTouching_) UpdateJoystick();
}

void UIJoystick::UpdateJoystick() {
  // `Follow` moves only `joystickVec_`, not the pad, so in that mode the center must come from
  // there.
  const Vector3 center = mode == Mode::Follow ? joystickVec_ : joystick->GetPosition();
  Vector3 offset = touchPos_ - center;
  if (offset.Length() > joystickRadius) {
    // With a radius of 0.5, an offset of (0.6, 0.8) becomes (0.3, 0.4) and the axis (0.6, 0.8).
    // `Follow` gets the center from which the finger would be exactly on the edge.
    offset = offset.Normalized() * joystickRadius;
    if (mode == Mode::Follow) Follow(touchPos_ - offset);
  }
  thumb->SetLocalPosition(thumb->GetWorldToLocal().Direction(offset));
  // The old axis shows where a move starts or ends. `OnMoveEnd` gets the last axis that wasn't
  // zero, as `axis_` is already zero by then.
  const Vector2 before = std::exchange(axis_, Vector2{offset.x, offset.y} / joystickRadius);
  if (axis_ == Vector2()) {
    if (before != Vector2()) OnMoveEnd(before);
    return;
  }
  if (before == Vector2()) OnMoveStart();
  OnMove(axis_);
}

void UIJoystick::Follow(Vector3 target) {
  if (baseFollowSpeed <= 0 || baseFollowDistance <= 0) return;
  const Vector3 way = target - joystickVec_;
  const float step = baseFollowSpeed * engine::Service<engine::World>().GetTime().delta;
  if (way.Length() > step) {
    // A center that lags further behind catches up faster: a step of 0.04, a way of 0.3 and a
    // follow distance of 0.1 give 0.04 * 3 = 0.12 units.
    joystickVec_ += way.Normalized() * (step * std::max(1.0f, way.Length() / baseFollowDistance));
  } else {
    joystickVec_ = target;
  }
}

// ---- End of a press

void UIJoystick::Stop() {
  if (!isStarted_) return;
  // Cleared first, so a second call does nothing and `OnMoveEnd` isn't repeated.
  isStarted_ = false;
  if (thumb) thumb->SetLocalPosition({});
  SetJoyReleased(true);
  ReturnPad();
  const Vector2 before = std::exchange(axis_, Vector2());
  if (before != Vector2()) OnMoveEnd(before);
}

// Unlike `Stop`, this neither calls `OnMoveEnd` nor plays the tween.
void UIJoystick::Rest() {
  isStarted_ = isTouching_ = false;
  axis_ = {};
  if (thumb) thumb->SetLocalPosition({});
  ReturnPad();
}

void UIJoystick::ReturnPad() {
  // Without `fixedCenter` the pad stays where the last press put it.
  if (joystick && fixedCenter) joystick->SetPosition(fixedCenter->GetPosition());
}

// Cancels the press: a hidden stick doesn't learn that the finger was lifted.
void UIJoystick::OnDisabled() {
  finger_.reset();
  Cancel();
}

}  // namespace interface
