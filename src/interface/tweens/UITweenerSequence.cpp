#include "interface/tweens/UITweenerSequence.h"

#include "engine/ui/tween/Tweener.h"

void UITweenerSequence::Describe(engine::TypeBuilder<UITweenerSequence>& type) {
  type.Name("UITweenerSequence").Base<engine::Component>().Field("tweens", &UITweenerSequence::tweens);
  type.Field("disableCollidersInTweening", &UITweenerSequence::disableCollidersInTweening);
  type.Method("OnEnabled", &UITweenerSequence::OnEnabled);
  type.Method("OnDisabled", &UITweenerSequence::OnDisabled);
}

void UITweenerSequence::OnEnabled() {
  current = 0;
  if (tweens.empty()) return;
  adjustor.RecoverToOrigianl(GetTransform());
  Adjust();
  needPlayInUpdate = true;
}

// Only the first step has a laid-out pose to end at.
void UITweenerSequence::Adjust() {
  const TweenStep& first = tweens.front();
  adjustor.AdjustRelativeOrigin(GetTransform(), first.position, first.rotation, first.scaling);
}

void UITweenerSequence::OnFrame() {
  input.Update();
  if (!std::exchange(needPlayInUpdate, false)) return;
  if (current == 0) {
    if (disableCollidersInTweening) input.Begin();
    Adjust();
  }
  run.Start(*this, tweens[current], [this] { OnStepFinished(); });
}

void UITweenerSequence::OnStepFinished() {
  if (current + 1 >= tweens.size()) return input.End();
  ++current;
  needPlayInUpdate = true;
}

void UITweenerSequence::OnDisabled() {
  needPlayInUpdate = false;
  run.Stop();
  for (auto* tween : GetSceneObject().GetComponents<engine::ui::Tweener>()) tween->ResetToBeginning();
  input.End();
}
