#include "interface/tweens/UITweenerEx.h"

#include "engine/ui/tween/Tweener.h"

void UITweenerEx::Describe(engine::TypeBuilder<UITweenerEx>& type) {
  using Self = UITweenerEx;
  type.Name("UITweenerEx").Base<engine::Component>().Field("method", &Self::method);
  type.Field("disableCollidersInTweening", &Self::disableCollidersInTweening);
  type.Field("position", &Self::position).Field("rotation", &Self::rotation).Field("scaling", &Self::scaling);
  type.Field("alpha", &Self::alpha).Field("widgetSize", &Self::size).Field("closeAction", &Self::close);
  type.Field("eventAction", &Self::eventAction);
  type.Method("OnEnabled", &Self::OnEnabled).Method("OnDisabled", &Self::OnDisabled);
}

void UITweenerEx::OnEnabled() {
  adjustor.RecoverToOrigianl(GetTransform());
  adjustor.AdjustRelativeOrigin(GetTransform(), position, rotation, scaling);
  needPlayInUpdate = true;
}

void UITweenerEx::OnFrame() {
  input.Update();
  if (!std::exchange(needPlayInUpdate, false)) return;
  adjustor.AdjustRelativeOrigin(GetTransform(), position, rotation, scaling);
  if (disableCollidersInTweening) input.Begin();
  run.Start(*this, *this, [this] { input.End(); });
}

void UITweenerEx::OnDisabled() {
  needPlayInUpdate = false;
  run.Stop();
  for (auto* tween : GetSceneObject().GetComponents<engine::ui::Tweener>()) {
    tween->ResetToBeginning();
    tween->SetEnabled(false);
  }
  input.End();
}
