/*
 * A click flips `panelShowed_`, and ShowState shows one of two objects to match. Opening is shown
 * at once, while closing is shown when the panel's tween has finished.
 */
#include "interface/widgets/UIAccordion.h"

#include "engine/ui/tween/Tweener.h"

namespace interface {

using engine::ui::Tweener;

void UIAccordion::Describe(engine::TypeBuilder<UIAccordion>& type) {
  using Self = UIAccordion;
  type.Base<engine::Component>()
      .Fields<&Self::collapse, &Self::expand, &Self::panel>()
      .Methods<&Self::OnClick>();
}

void UIAccordion::OnStarted() {
  panelShowed_ = false;
  ShowState();
  Tweener* const tween = panel ? panel->GetComponent<Tweener>() : nullptr;
  if (!tween) return;
  tween->onFinished.Add(engine::Delegate<void(Tweener*)>(this, [this](Tweener* ended) {
    // A finished reverse run means that the panel is closed, whatever the clicks have left in the
    // flag.
    if (ended->GetDirection() == Tweener::Direction::Reverse) panelShowed_ = false;
    ShowState();
  }));
}

void UIAccordion::OnClick() {
  panelShowed_ = !panelShowed_;
  if (panelShowed_) ShowState();
}

void UIAccordion::ShowState() {
  if (collapse) collapse->SetActive(!panelShowed_);
  if (expand) expand->SetActive(panelShowed_);
}

}  // namespace interface
