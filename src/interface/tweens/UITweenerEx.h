// Plays a single step of an animation (see TweenRecords.h) each time its object is shown.
#pragma once

#include "interface/tweens/TweenActions.h"

namespace interface {

class UITweenerEx final : public engine::Component, public TweenStep {
 public:
  static void Describe(engine::TypeBuilder<UITweenerEx>& type);

  bool disableCollidersInTweening = false;  // blocks touches in the whole interface while the step plays

  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override;

 private:
  bool needPlayInUpdate_ = false;
  TweenStateAdjustor adjustor_;
  TweenRun run_;
  InputPause input_;
};

}  // namespace interface
