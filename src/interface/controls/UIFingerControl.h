// Moves the main camera with one finger and zooms with two, or does both with the mouse. Only touches on the
// object's collider count. Off until the message ON_ENABLE_FINGERCONTROL enables it.
#pragma once

#include "engine/Input.h"
#include "engine/scene/physics/EngineCollider.h"

namespace interface {

class UIFingerControl final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIFingerControl>& type);

  float dragSeppd = 0.02f;      // camera movement per pixel
  float zoomSeppd = 0.01f;      // zoom per pixel between two fingers
  float mouseZoomSeppd = 0.1f;  // zoom per step of the wheel
  bool useMouse = true;         // false on phones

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
  int32_t useMouseClickID_ = -1;  // the button that is held
  engine::Vector2 lastTouchPos_;
  float distanceLast_ = 0;  // pixels between two fingers
};

}  // namespace interface
