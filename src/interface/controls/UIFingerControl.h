// Moves the main camera with one finger and zooms with two, or with the mouse, where they touch the collider
// of its object. It is off until "OnEnableFingerControl" says otherwise.
#pragma once

#include "engine/Input.h"
#include "engine/stage/physics/EngineCollider.h"

namespace interface {

class UIFingerControl final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIFingerControl>& type);

  float dragSeppd = 0.02f;      // of the camera, for a pixel
  float zoomSeppd = 0.01f;      // for a pixel between two fingers
  float mouseZoomSeppd = 0.1f;  // for a step of the wheel
  bool useMouse = true;         // phones have none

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
  bool isZooming_ = false;  // since all fingers were last lifted
  bool isMoving_ = false;
  int32_t useMouseClickID_ = -1;  // the button that is held
  engine::Vector2 lastTouchPos_;
  float distanceLast_ = 0;  // between two fingers
};

}  // namespace interface
