// Lets the player move the main camera with one finger and zoom with two, or do both with the mouse. Only
// touches on its object's collider count. It is off until the message ON_ENABLE_FINGERCONTROL switches it on.
#pragma once

#include "engine/Input.h"
#include "engine/scene/physics/EngineCollider.h"

namespace interface {

class UIFingerControl final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIFingerControl>& type);

  float dragSeppd = 0.02f;      // units that the camera moves per pixel of a drag
  float zoomSeppd = 0.01f;      // units that the camera moves forward per pixel that two fingers move apart
  float mouseZoomSeppd = 0.1f;  // units that the camera moves per step of the mouse wheel
  bool useMouse = true;         // set at creation: false on phones, true elsewhere

  void OnEnableFingerControl(bool enable) { SetEnabled(enable); }
  void OnCreated() override;
  void OnFrame() override;

 private:
  bool IsTouched(engine::Vector2 point) const;
  void Rest();
  void PanWithFinger(const engine::Touch& touch);
  void PanWithMouse();
  void Pan(engine::Vector2 to);
  void Zoom(const engine::Touch& one, const engine::Touch& other);

  engine::Ref<engine::EngineCollider> collider_;
  bool isZooming_ = false;  // stays true until all fingers are lifted
  bool isMoving_ = false;
  int32_t useMouseClickID_ = -1;  // number of the pressed mouse button; -1 for none
  engine::Vector2 lastTouchPos_;
  float distanceLast_ = 0;  // distance of the two fingers in the last frame, in pixels
};

}  // namespace interface
