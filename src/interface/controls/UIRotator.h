// An area of the screen that turns the camera when dragged. Spreads each drag over several frames, so that
// the camera turns smoothly.
#pragma once

#include "engine/Component.h"

namespace interface {

class UIRotator final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIRotator>& type);
  using RatateDelegate = engine::Delegate<void(engine::Vector2 delta)>;

  engine::Vector2 rotationFactor{0.4f, 0.1f};
  float stepFactor = 0.2f;  // fraction of the remaining drag that is applied in each frame
  float minStep = 0.2f;     // a remaining drag shorter than this is applied at once
  RatateDelegate onRotate;

  void Stop() { accumulation_ = {}; }
  void OnPress(bool pressed);
  void OnDrag(engine::Vector2 delta) { accumulation_ = accumulation_ + delta; }
  void OnLateFrame() override;

 private:
  engine::Vector2 accumulation_;
};

}  // namespace interface
