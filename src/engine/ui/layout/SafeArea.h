// Keeps the child "Frame" of its object, or else the object's own widget, clear of the screen's notches and
// rounded corners.
#pragma once

#include "engine/ui/Widget.h"

namespace engine::ui {

class SafeArea final : public Component {
 public:
  static void Describe(TypeBuilder<SafeArea>& type) { type.In("Engine.UI").Base<Component>(); }

  // How far each side moves, in fractions of the screen's size: above 0 to the right or up.
  struct Shift {
    float left = 0, right = 0, top = 0, bottom = 0;
    bool operator==(const Shift&) const = default;
  };
  // Moves the sides of `frame` that are anchored to a panel without clipping, as such a panel is as large as
  // the screen. Leaves sides with other targets alone: they move when their target does.
  static void ShiftSides(Widget& frame, const Shift& shift);

  // Whether the widget is moved or resized to keep clear of the screen's notches or rounded corners, at the
  // latest when the object is shown.
  bool HoldsFrame() const { return applied_ != Shift() || (IsEnabled() && FindShift() != Shift()); }

  void OnEnabled() override { Follow(); }
  void OnFrame() override { Follow(); }

 private:
  // How far the sides of the screen's safe area are from those of the screen.
  static Shift FindShift();
  void Follow();
  Shift applied_;
};

}  // namespace engine::ui
