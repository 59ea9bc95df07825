#include "interface/tweens/UIPlayTweenEx.h"

#include "engine/SceneObject.h"

void UIPlayTweenEx::Describe(engine::TypeBuilder<UIPlayTweenEx>& type) {
  using Self = UIPlayTweenEx;
  type.Name("UIPlayTweenEx").Base<engine::Component>();
  type.Fields<&Self::startCondition, &Self::direction>();
  type.Methods<&Self::OnEnabled, &Self::OnDisabled>();
}

void DescribeType(engine::TypeBuilder<UIPlayTweenEx::Conditon>& type) {
  using enum UIPlayTweenEx::Conditon;
  type.Name("UIPlayTweenEx.Conditon").Enumerator("None", None).Enumerator("OnShown", OnShown);
  type.Enumerator("OnHidden", OnHidden).Enumerator("OnStart", OnStart).Enumerator("OnRemoved", OnRemoved);
}

void DescribeType(engine::TypeBuilder<UIPlayTweenEx::Direction>& type) {
  type.Name("UIPlayTweenEx.Direction").Enumerator("Forward", UIPlayTweenEx::Direction::Forward);
  type.Enumerator("Reverse", UIPlayTweenEx::Direction::Reverse);
}

void UIPlayTweenEx::OnCreated() {
  const auto found = GetSceneObject().GetComponents<engine::ui::Tweener>();
  tweenerList_.assign(found.begin(), found.end());
}

void UIPlayTweenEx::PlayIf(Conditon condition) {
  if (condition != startCondition) return;
  for (const auto& tween : tweenerList_) {
    if (!tween) continue;
    tween->ResetToBeginning();
    tween->Play(direction == Direction::Forward);
  }
}
