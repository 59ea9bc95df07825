#include "interface/widgets/UIAccordion.h"

#include "engine/ui/tween/Tweener.h"

using engine::ui::Tweener;

void UIAccordion::Describe(engine::TypeBuilder<UIAccordion>& type) {
  using Self = UIAccordion;
  type.Name("UIAccordion").Base<engine::Component>().Field("collapse", &Self::collapse);
  type.Field("expand", &Self::expand).Field("panel", &Self::panel).Method("OnClick", &Self::OnClick);
}

void UIAccordion::OnStarted() {
  panelShowed = false;
  ShowState();
  Tweener* const tween = panel ? panel->GetComponent<Tweener>() : nullptr;
  if (!tween) return;
  tween->onFinished.Add(engine::Delegate<void(Tweener*)>(this, [this](Tweener* ended) {
    if (ended->GetDirection() == Tweener::Direction::Reverse) panelShowed = false;
    ShowState();
  }));
}

void UIAccordion::OnClick() {
  panelShowed = !panelShowed;
  if (panelShowed) ShowState();
}

void UIAccordion::ShowState() {
  if (collapse) collapse->SetActive(!panelShowed);
  if (expand) expand->SetActive(panelShowed);
}
