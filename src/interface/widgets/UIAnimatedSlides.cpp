/*
 * AdjustToNext prepares the tween for one move and leaves it disabled, so each move waits until
 * the tween is enabled from elsewhere. When it finishes, OnSlid prepares the next move. After the
 * last panel one more play, without movement, leads to the restart and to `onFinished`.
 */
#include "interface/widgets/UIAnimatedSlides.h"

namespace interface {

using engine::Vector3;
using engine::ui::TweenPosition;

void UIAnimatedSlides::Describe(engine::TypeBuilder<UIAnimatedSlides>& type) {
  using Self = UIAnimatedSlides;
  type.Base<engine::Component>().Fields<&Self::dir, &Self::loop>();
  type.Properties<&Self::dir, &Self::loop, &Self::onFinished>();
  type.Property("tweener", &Self::GetTweener).Property("table", &Self::GetTable);
}

void UIAnimatedSlides::OnStarted() {
  TweenPosition* const tweener = GetTweener();
  if (!tweener) return;
  original_ = tweener->GetValue();
  AdjustToNext();
  tweener->SetOnFinished(
      engine::Delegate<void(engine::ui::Tweener*)>(this, [this](engine::ui::Tweener*) { OnSlid(); }));
}

void UIAnimatedSlides::AdjustToNext() {
  TweenPosition* const tweener = GetTweener();
  if (!tweener) return;
  const auto children = GetTable() ? GetTable()->GetChildList() : std::vector<engine::Transform*>();
  const auto index = static_cast<size_t>(++curIndex_);
  const Vector3 current = tweener->GetValue();
  tweener->ResetToBeginning();
  // The position is read before the rewind and put back after it, so the table stays where the
  // last move left it.
  tweener->SetValue(current);
  tweener->from = tweener->to = current;
  // With three children, indexes 0 and 1 each move the table by that child's size. Index 2 fails 2
  // + 1 < 3, so `from` and `to` stay equal and the next finish counts as the last.
  if (index + 1 < children.size()) {
    if (const auto* const widget = children[index]->GetComponent<engine::ui::Widget>())
      tweener->to = GetNewPosition(*widget, current);
  } else {
    waitingLastClick_ = true;
  }
  tweener->SetEnabled(false);
}

Vector3 UIAnimatedSlides::GetNewPosition(const engine::ui::Widget& w, Vector3 c) const {
  const auto width = static_cast<float>(w.GetWidth()), height = static_cast<float>(w.GetHeight());
  switch (dir) {
    case Direction::Left:
      return c - Vector3{width, 0, 0};
    case Direction::Right:
      return c + Vector3{width, 0, 0};
    case Direction::Top:
      return c + Vector3{0, height, 0};
    case Direction::Bottom:
      return c - Vector3{0, height, 0};
  }
  return c;
}

void UIAnimatedSlides::OnSlid() {
  if (!waitingLastClick_) {
    AdjustToNext();
    return;
  }
  if (loop) {
    // AdjustToNext increments before use, so -1 leads to child 0. It also starts from the tween's
    // current value, so `original_` must be restored before the call.
    curIndex_ = -1;
    GetTweener()->SetValue(original_);
    waitingLastClick_ = false;
    AdjustToNext();
  }
  if (const auto finished = onFinished) finished(&GetSceneObject());
}

}  // namespace interface
