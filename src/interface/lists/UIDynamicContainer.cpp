#include "interface/lists/UIDynamicContainer.h"

#include "interface/toolkit/UIHelper.h"
#include "interface/toolkit/UIUtils.h"

UIDynamicContainer::UIDynamicContainer(engine::Transform* control) {
  if (!control) return;
  template_ = control;
  root = control->GetParent();
  control->GetSceneObject().SetActive(false);
}

engine::Transform* UIDynamicContainer::NextControl() {
  if (!template_) return nullptr;
  const auto index = static_cast<size_t>(size++);
  if (index == controls.size()) controls.emplace_back();
  // One that was destroyed from outside is made anew.
  if (!controls[index]) controls[index] = &UIHelper::Clone(*template_);
  controls[index]->GetSceneObject().SetActive(true);
  return controls[index].Get();
}

void UIDynamicContainer::Update(const std::function<void(const CtrlGetter&)>& action, bool alwaysReposition) {
  if (!root) return;
  const int32_t before = std::exchange(size, 0);
  action([this] { return NextControl(); });
  Hide(size, before);
  if (alwaysReposition || size != before) Reposition();
}

void UIDynamicContainer::Reposition() {
  engine::ui::Layout* const layout = root ? UIUtils::GetLayout(root->GetSceneObject()) : nullptr;
  if (layout) layout->Reposition();
}

void UIDynamicContainer::Clear() {
  Hide(0, std::exchange(size, 0));
}

void UIDynamicContainer::Hide(int32_t from, int32_t to) {
  for (int32_t i = from; i < to; ++i) {
    if (const auto& control = controls[static_cast<size_t>(i)]) control->GetSceneObject().SetActive(false);
  }
}
