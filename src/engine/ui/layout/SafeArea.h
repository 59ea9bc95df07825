// Keeps the child "Frame" of its object, else its own widget, clear of notches and rounded corners.
#pragma once

#include "engine/ui/Widget.h"

namespace engine::ui {

class SafeArea final : public Component {
 public:
  static void Describe(TypeBuilder<SafeArea>& type) { type.Name("Engine.UI.SafeArea").Base<Component>(); }

  // Parts of the screen that the sides move by: right and up count from 0.
  struct Shift {
    float left = 0, right = 0, top = 0, bottom = 0;
    bool operator==(const Shift&) const = default;
  };
  // Of the sides that are held at a panel as large as the screen; others follow those anyway.
  static void ShiftSides(Widget& frame, const Shift& shift);

  // The screen has such parts, and the frame keeps clear of them.
  bool HoldsFrame() const { return applied_ != Shift(); }

  void OnEnabled() override { Follow(); }
  void OnFrame() override { Follow(); }

 private:
  void Follow();
  Shift applied_;
};

}  // namespace engine::ui
