#include "engine/ui/layout/ScrollDrag.h"

#include "engine/Service.h"
#include "engine/ui/input/Pointers.h"

namespace engine::ui {

void ScrollDrag::Describe(TypeBuilder<ScrollDrag>& type) {
  using Self = ScrollDrag;
  type.In("Engine.UI").Base<Component>().Fields<&Self::scrollView>();
  type.Properties<&Self::scrollView>();
  type.Methods<&Self::OnPress, &Self::OnDragStart, &Self::OnScroll>();
}

ScrollView* ScrollDrag::FindView() const {
  return scrollView ? scrollView.Get() : GetSceneObject().GetComponentInParent<ScrollView>();
}

// A finger that touches a list within a moving one stops the moving one.
ScrollView* ScrollDrag::FindViewToPress() const {
  ScrollView* const nearest = FindView();
  for (Transform* at = nearest ? &nearest->GetTransform() : nullptr; at; at = at->GetParent()) {
    ScrollView* const view = at->GetComponent<ScrollView>();
    if (view && view->IsMoving()) return view;
  }
  return nearest;
}

void ScrollDrag::OnPress(bool pressed) {
  if (!IsEnabled()) return;
  if (pressed) pressed_ = FindViewToPress();
  if (pressed_) pressed_->Press(pressed);
}

void ScrollDrag::OnDragStart() {
  Pointer* const pointer = Service<Pointers>().GetCurrent();
  const ScrollView* const nearest = FindView();
  if (!pointer || !pressed_ || !nearest) return;
  // A drag that scrolls must not end as a click.
  pointer->notifiesClick = false;
  // Find the nearest scroll view that can move in the drag's direction: dragging a vertical list sideways
  // scrolls the horizontal one that contains it.
  const Vector2 way = pointer->position - pointer->start;
  const bool horizontal = std::abs(way.x) > std::abs(way.y);
  const auto moves = [=](const ScrollView& view) {
    return horizontal ? view.CanMoveHorizontally() : view.CanMoveVertically();
  };
  for (Transform* at = &nearest->GetTransform(); at; at = at->GetParent()) {
    ScrollView* const view = at->GetSceneObject().GetComponent<ScrollView>();
    if (!view || !moves(*view)) continue;
    if (pressed_ == view) return;
    pressed_->Press(false);
    pressed_ = view;
    view->Press(true);
    return;
  }
}

void ScrollDrag::OnScroll(float steps) {
  if (ScrollView* view = FindView(); view && IsEnabled()) view->Scroll(steps);
}

}  // namespace engine::ui
