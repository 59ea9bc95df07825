// Plays several steps of an animation (see TweenRecords.h) one after the other, each time its object is
// shown.
#pragma once

#include "interface/tweens/TweenActions.h"

namespace interface {

class UITweenerSequence final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UITweenerSequence>& type);

  std::vector<TweenStep> tweens;
  // Blocks touches in the whole interface until all steps have been played.
  bool disableCollidersInTweening = false;

  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override;

 private:
  void Adjust();
  void OnStepFinished();

  size_t current_ = 0;
  bool needPlayInUpdate_ = false;
  TweenStateAdjustor adjustor_;
  TweenRun run_;
  InputPause input_;
};

}  // namespace interface
