/*
 * Keeps a pool of cloned controls in `controls_`, of which the first `size_` are in use. `Update`
 * sets the count back to 0 and lets the caller take controls through `NextControl`, which reuses
 * old clones in order before it makes new ones. What the last run used and this one doesn't is
 * then hidden.
 */
#include "interface/lists/UIDynamicContainer.h"

#include "interface/toolkit/UIHelper.h"
#include "interface/toolkit/UIUtils.h"

namespace interface {

UIDynamicContainer::UIDynamicContainer(engine::Transform* control) {
  if (!control) return;
  template_ = control;
  root_ = control->GetParent();
  control->GetSceneObject().SetActive(false);
}

engine::Transform* UIDynamicContainer::NextControl() {
  if (!template_) return nullptr;
  const auto index = static_cast<size_t>(size_++);
  if (index == controls_.size()) controls_.emplace_back();
  // Create the control if this place is new, or if something else has destroyed the old one.
  if (!controls_[index]) controls_[index] = &UIHelper::Clone(*template_);
  controls_[index]->GetSceneObject().SetActive(true);
  return controls_[index].Get();
}

void UIDynamicContainer::Update(const std::function<void(const CtrlGetter&)>& action, bool alwaysReposition) {
  if (!root_) return;
  const int32_t before = std::exchange(size_, 0);
  action([this] { return NextControl(); });
  // With 5 controls before and 3 now, this hides places 3 and 4. If the number has grown, `from`
  // isn't below `to` and nothing is hidden.
  Hide(size_, before);
  if (alwaysReposition || size_ != before) Reposition();
}

void UIDynamicContainer::Reposition() {
  engine::ui::Layout* const layout = root_ ? UIUtils::GetLayout(root_->GetSceneObject()) : nullptr;
  if (layout) layout->Reposition();
}

void UIDynamicContainer::Clear() {
  Hide(0, std::exchange(size_, 0));
}

void UIDynamicContainer::Hide(int32_t from, int32_t to) {
  for (int32_t i = from; i < to; ++i) {
    if (const auto& control = controls_[static_cast<size_t>(i)]) control->GetSceneObject().SetActive(false);
  }
}

}  // namespace interface
