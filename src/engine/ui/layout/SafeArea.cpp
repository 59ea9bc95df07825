/*
 * Shifts the anchors of a widget by as much as the screen's safe area is inset. Follow runs on
 * enabling and in each frame, and compares the wanted shift with `applied_`, the shift that the
 * anchors already contain. It passes just the difference to ShiftSides, so repeated calls don't
 * push the widget further in.
 */
#include "engine/ui/layout/SafeArea.h"

#include "engine/SceneObject.h"
#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/ui/Panel.h"

namespace engine::ui {

void SafeArea::ShiftSides(Widget& frame, const Shift& shift) {
  const auto moved = [](Widget::Anchor side, float by) {
    const Panel* const panel = side.target ? side.target->GetComponent<Panel>() : nullptr;
    if (panel && !panel->IsClipping()) side.relative += by;
    return side;
  };
  frame.SetAnchors(moved(frame.GetLeftAnchor(), shift.left), moved(frame.GetBottomAnchor(), shift.bottom),
                   moved(frame.GetRightAnchor(), shift.right), moved(frame.GetTopAnchor(), shift.top));
  // Resizes the widget now instead of leaving it at its old size until anchors are next updated.
  frame.UpdateAnchors();
}

SafeArea::Shift SafeArea::FindShift() {
  const Screen& screen = Service<Screen>();
  const auto width = static_cast<float>(screen.width), height = static_cast<float>(screen.height);
  const Rect& safe = screen.safeArea;
  // On a screen 2000 wide, a safe area from 100 to 1900 gives left 0.05 and right 1900 / 2000 - 1
  // = -0.05. The y of the area counts from the bottom.
  return {safe.x / width, (safe.x + safe.width) / width - 1, (safe.y + safe.height) / height - 1,
          safe.y / height};
}

void SafeArea::Follow() {
  const Screen& screen = Service<Screen>();
  // FindShift divides by both sizes.
  if (screen.width <= 0 || screen.height <= 0) return;
  const Shift wanted = FindShift();
  if (wanted == applied_) return;
  const Transform* const child = GetTransform().Find("Frame");
  // A child "Frame" without a widget doesn't fall back to the object's own widget.
  Widget* const frame = child ? child->GetComponent<Widget>() : GetComponent<Widget>();
  // `applied_` stays unchanged here, so the next frame tries again.
  if (!frame || !frame->IsAnchored()) return;
  // Going from 0.05 to 0.02 on the left moves that side by -0.03.
  ShiftSides(*frame, {wanted.left - applied_.left, wanted.right - applied_.right, wanted.top - applied_.top,
                      wanted.bottom - applied_.bottom});
  applied_ = wanted;
}

}  // namespace engine::ui
