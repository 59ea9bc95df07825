/*
 * Turns touches or the mouse into camera moves. In each frame `OnFrame` picks one gesture by the
 * number of fingers, or by whether a mouse button is pressed: rest, pan or zoom. A gesture moves
 * the camera by the change since the position or finger distance stored before. `isZooming_` and
 * `isMoving_` keep the camera from jumping when the number of fingers changes.
 */
#include "interface/controls/UIFingerControl.h"

#include "core/MessengerEvents.h"
#include "engine/Device.h"
#include "engine/SceneObject.h"
#include "engine/Service.h"
#include "engine/scene/physics/Physics.h"
#include "view/camera/GameMainCamera.h"

namespace interface {

using battle::GameMainCamera;
using engine::Input;
using engine::Service;
using engine::Touch;
using engine::TouchPhase;
using engine::Vector2;
using engine::Vector3;

namespace {

// Returns the number of the pressed mouse button, the lowest one of several; -1 if none is pressed.
int32_t FindMouseButton() {
  const Input& input = Service<Input>();
  for (int32_t button = 0; button < 3; ++button) {
    if (input.IsButtonHeld(button) || input.ButtonWentDown(button)) return button;
  }
  return -1;
}

void MoveCamera(Vector3 way, GameMainCamera::Space space) {
  GameMainCamera::Instance->MoveDirectly(way, space, true);
}

bool IsResting(const Touch& touch) {
  return touch.phase == TouchPhase::Began || touch.phase == TouchPhase::Stationary;
}

}  // namespace

void UIFingerControl::Describe(engine::TypeBuilder<UIFingerControl>& type) {
  using Self = UIFingerControl;
  type.Base<Component>().Fields<&Self::dragSeppd, &Self::zoomSeppd, &Self::mouseZoomSeppd>();
}

void UIFingerControl::OnCreated() {
  collider_ = GetComponent<engine::EngineCollider>();
  const std::string platform = Service<engine::Device>().GetPlatform();
  useMouse = platform != "Android" && platform != "IPhonePlayer";
  Listen(MessengerEvents::ON_ENABLE_FINGERCONTROL, &UIFingerControl::OnEnableFingerControl);
  SetEnabled(false);
}

bool UIFingerControl::IsTouched(Vector2 point) const {
  const engine::Camera* const camera = GameMainCamera::Instance->camera();
  return camera && engine::Physics::Raycast(*collider_, camera->ScreenPointToRay(point));
}

void UIFingerControl::OnFrame() {
  if (!collider_) return;
  const auto touches = Service<Input>().GetTouches();
  useMouseClickID_ = useMouse ? FindMouseButton() : -1;
  // For the mouse the comparison gives 0 or 1, so a pressed button counts as one finger and
  // touches are ignored. Of three or more touches, `Zoom` gets the first two.
  const size_t count = useMouse ? useMouseClickID_ >= 0 : touches.size();
  if (count == 0) return Rest();
  if (useMouse) return PanWithMouse();
  if (count == 1) return PanWithFinger(touches[0]);
  Zoom(touches[0], touches[1]);
}

void UIFingerControl::Rest() {
  isZooming_ = isMoving_ = false;
  const float wheel = useMouse ? Service<Input>().GetWheel().y : 0;
  // A wheel value of 1 at the default speed 0.1 gives z = -0.1 in the camera's own space, while
  // fingers that move apart give a positive z.
  if (wheel != 0) MoveCamera({0, 0, -(wheel * mouseZoomSeppd)}, GameMainCamera::Space::Self);
}

void UIFingerControl::PanWithFinger(const Touch& touch) {
  // After a zoom with two fingers, lift all fingers before one can move the camera again.
  if (isZooming_) return;
  isMoving_ = true;
  if (!IsTouched(touch.position)) return;
  // Without this new start, the first move would be measured from the end of the last drag.
  if (touch.phase == TouchPhase::Began) lastTouchPos_ = touch.position;
  if (touch.phase == TouchPhase::Moved) Pan(touch.position);
}

void UIFingerControl::PanWithMouse() {
  const Input& input = Service<Input>();
  const Vector2 place = input.GetMousePosition();
  if (!IsTouched(place)) return;
  if (input.ButtonWentDown(useMouseClickID_)) {
    lastTouchPos_ = place;
  } else {
    Pan(place);
  }
}

void UIFingerControl::Pan(Vector2 to) {
  const Vector2 way = to - lastTouchPos_;
  // The camera moves against the drag: 50 pixels to the right at 0.02 give x = -1. The screen's y
  // becomes the world's z, so the height doesn't change.
  MoveCamera({way.x * -dragSeppd, 0, way.y * -dragSeppd}, GameMainCamera::Space::World);
  lastTouchPos_ = to;
}

void UIFingerControl::Zoom(const Touch& one, const Touch& other) {
  isZooming_ = true;
  if (!IsTouched(one.position) || !IsTouched(other.position)) return;
  const float distance = (one.position - other.position).Length();
  // While both fingers rest, only their distance is stored, as the start for the zoom.
  if (!IsResting(one) || !IsResting(other)) {
    // Right after a pan, `distanceLast_` may come from an earlier zoom. This frame then only
    // stores the new distance, and zooming starts with a later one.
    const bool panned = std::exchange(isMoving_, false);
    if (!panned && one.phase != TouchPhase::Moved && other.phase != TouchPhase::Moved) return;
    // From 200 to 260 pixels at 0.01 the camera moves 0.6 units forward. Zero means that no
    // distance has been stored yet.
    if (!panned && distanceLast_ != 0)
      MoveCamera({0, 0, (distance - distanceLast_) * zoomSeppd}, GameMainCamera::Space::Self);
  }
  distanceLast_ = distance;
}

}  // namespace interface
