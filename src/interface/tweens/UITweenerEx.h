// Plays one step of declared actions each time its object is shown.
#pragma once

#include "interface/tweens/TweenActions.h"

namespace interface {

class UITweenerEx final : public engine::Component, public TweenStep {
 public:
  static void Describe(engine::TypeBuilder<UITweenerEx>& type);

  bool disableCollidersInTweening = false;  // blocks touches for the whole interface while it plays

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
