// Does something when it is clicked and shows by its colour what a pointer does to it.
#pragma once

#include <optional>

#include "engine/SceneObject.h"
#include "engine/ui/Widget.h"

namespace engine::ui {

class Button final : public Component {
 public:
  static void Describe(TypeBuilder<Button>& type);

  // Whose widget changes colour; the button's own object without one.
  Ref<SceneObject> tweenTarget;
  // Times the colour that the widget had at first.
  Color hover{0.88f, 0.78f, 0.59f, 1};
  Color pressed{0.72f, 0.64f, 0.48f, 1};
  Color disabledColor{0.5f, 0.5f, 0.5f, 1};
  float duration = 0.2f;

  Event<> onClick;
  // The same for the content: whom a click tells, by the name of a method.
  struct Call {
    static void Describe(TypeBuilder<Call>& type);
    Ref<SceneObject> target;
    std::string method;
  };
  std::vector<Call> calls;

  // Off, its colliders take no touches either.
  bool IsUsable() const { return IsEnabled(); }
  void SetUsable(bool usable);

  void OnClick();
  void OnPress(bool isPressed);
  void OnHover(bool isHovered);

  void OnEnabled() override { Show(true); }
  void OnDisabled() override;

 private:
  void Show(bool atOnce);

  bool isPressed_ = false;
  bool isHovered_ = false;
  // What the widget had at first. A field, so that copies of a button in use know it too.
  std::optional<Color> normalColor_;
};

}  // namespace engine::ui
