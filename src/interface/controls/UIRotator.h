// A place to drag that hands the way out over several frames, so that what it turns glides.
#pragma once

#include "engine/Component.h"

namespace interface {

class UIRotator final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIRotator>& type);
  using RatateDelegate = engine::Delegate<void(engine::Vector2 delta)>;

  engine::Vector2 rotationFactor{0.4f, 0.1f};
  float stepFactor = 0.2f;  // of what is left, in each frame
  float minStep = 0.2f;     // a shorter rest goes at once
  RatateDelegate onRotate;

  void Stop() { accumulation_ = {}; }
  void OnPress(bool pressed);
  void OnDrag(engine::Vector2 delta) { accumulation_ = accumulation_ + delta; }
  void OnLateFrame() override;

 private:
  engine::Vector2 accumulation_;
};

}  // namespace interface
