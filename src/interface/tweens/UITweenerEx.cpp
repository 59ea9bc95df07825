/*
 * Being shown only prepares the step and sets `needPlayInUpdate_`; the next OnFrame starts the
 * run. Hiding clears the flag and stops the run. The input pause begins just before the run and
 * ends in its finish callback or in OnDisabled.
 */
#include "interface/tweens/UITweenerEx.h"

namespace interface {

void UITweenerEx::Describe(engine::TypeBuilder<UITweenerEx>& type) {
  using Self = UITweenerEx;
  type.Base<engine::Component>()
      .Fields<&Self::method, &Self::disableCollidersInTweening, &Self::position, &Self::rotation,
              &Self::scaling, &Self::alpha>()
      .Field("widgetSize", &Self::size)
      .Field("closeAction", &Self::close);
  type.Fields<&Self::eventAction>();
  type.Methods<&Self::OnEnabled, &Self::OnDisabled>();
}

void UITweenerEx::OnEnabled() {
  adjustor_.RecoverToOrigianl(GetTransform());
  adjustor_.AdjustRelativeOrigin(GetTransform(), position, rotation, scaling);
  needPlayInUpdate_ = true;
}

void UITweenerEx::OnFrame() {
  input_.Update();
  // Reading the flag also clears it, so each showing starts the step once.
  if (!std::exchange(needPlayInUpdate_, false)) return;
  adjustor_.AdjustRelativeOrigin(GetTransform(), position, rotation, scaling);
  if (disableCollidersInTweening) input_.Begin();
  run_.Start(*this, *this, [this] { input_.End(); });
}

void UITweenerEx::OnDisabled() {
  needPlayInUpdate_ = false;
  run_.Stop(GetSceneObject());
  // Reached even when no pause was begun, for example if the object is hidden before its first
  // frame.
  input_.End();
}

}  // namespace interface
