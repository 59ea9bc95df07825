/*
 * Gathers the object's tweens once, on creation, and restarts them from the lifecycle callback
 * whose condition equals `startCondition`; the other callbacks reach PlayIf and return at once.
 */
#include "interface/tweens/UIPlayTweenEx.h"

#include "engine/SceneObject.h"

namespace interface {

void UIPlayTweenEx::Describe(engine::TypeBuilder<UIPlayTweenEx>& type) {
  using Self = UIPlayTweenEx;
  type.Base<engine::Component>();
  type.Fields<&Self::startCondition, &Self::direction>();
  type.Methods<&Self::OnEnabled, &Self::OnDisabled>();
}

void UIPlayTweenEx::OnCreated() {
  const auto found = GetSceneObject().GetComponents<engine::ui::Tweener>();
  tweenerList_.assign(found.begin(), found.end());
}

void UIPlayTweenEx::PlayIf(Conditon condition) {
  if (condition != startCondition) return;
  for (const auto& tween : tweenerList_) {
    if (!tween) continue;
    // Rewinds first, so a tween that has already run plays again in full.
    tween->ResetToBeginning();
    tween->Play(direction == Direction::Forward);
  }
}

}  // namespace interface
