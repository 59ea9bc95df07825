// A surface to drag. Spreads the movement over several frames, so that the camera turns smoothly.
#pragma once

#include "engine/Component.h"

namespace interface {

class UIRotator final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIRotator>& type);
  using RatateDelegate = engine::Delegate<void(engine::Vector2 delta)>;

  engine::Vector2 rotationFactor{0.4f, 0.1f};
  float stepFactor = 0.2f;  // part of the remaining movement per frame
  float minStep = 0.2f;     // a shorter remainder is applied at once
  RatateDelegate onRotate;

  void Stop() { accumulation_ = {}; }
  void OnPress(bool pressed);
  void OnDrag(engine::Vector2 delta) { accumulation_ = accumulation_ + delta; }
  void OnLateFrame() override;

 private:
  engine::Vector2 accumulation_;
};

}  // namespace interface
