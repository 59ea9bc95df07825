/*
 * Plays the list as a chain spread over frames. OnFrame starts the step at `current_`, and its
 * finish callback advances the index and sets `needPlayInUpdate_`, which makes a later OnFrame
 * start the next one. Each showing goes back to step 0.
 */
#include "interface/tweens/UITweenerSequence.h"

namespace interface {

void UITweenerSequence::Describe(engine::TypeBuilder<UITweenerSequence>& type) {
  using Self = UITweenerSequence;
  type.Base<engine::Component>().Fields<&Self::tweens, &Self::disableCollidersInTweening>();
  type.Methods<&Self::OnEnabled, &Self::OnDisabled>();
}

void UITweenerSequence::OnEnabled() {
  current_ = 0;
  // Without steps the flag stays false, so OnFrame doesn't index an empty list.
  if (tweens.empty()) return;
  adjustor_.RecoverToOrigianl(GetTransform());
  Adjust();
  needPlayInUpdate_ = true;
}

// Moves the object to the place where the first step starts. Each later step starts where the step before has
// ended.
void UITweenerSequence::Adjust() {
  const TweenStep& first = tweens.front();
  adjustor_.AdjustRelativeOrigin(GetTransform(), first.position, first.rotation, first.scaling);
}

void UITweenerSequence::OnFrame() {
  input_.Update();
  if (!std::exchange(needPlayInUpdate_, false)) return;
  if (current_ == 0) {
    if (disableCollidersInTweening) input_.Begin();
    Adjust();
  }
  run_.Start(*this, tweens[current_], [this] { OnStepFinished(); });
}

void UITweenerSequence::OnStepFinished() {
  // With three steps, indexes 0 and 1 move on; at 2, 2 + 1 >= 3 ends the input pause and leaves
  // the flag false.
  if (current_ + 1 >= tweens.size()) return input_.End();
  ++current_;
  needPlayInUpdate_ = true;
}

void UITweenerSequence::OnDisabled() {
  needPlayInUpdate_ = false;
  run_.Stop(GetSceneObject());
  input_.End();
}

}  // namespace interface
