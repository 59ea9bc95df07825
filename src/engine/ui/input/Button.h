// A button: reacts to clicks, and shows by its colour what a pointer does to it.
#pragma once

#include <optional>

#include "engine/SceneObject.h"
#include "engine/ui/Widget.h"

namespace engine::ui {

class Button final : public Component {
 public:
  static void Describe(TypeBuilder<Button>& type);

  // The object whose widget changes colour; null for the button's own object.
  Ref<SceneObject> tweenTarget;
  // In each of these states, the widget's normal colour is multiplied by this colour.
  Color hover{0.88f, 0.78f, 0.59f, 1};
  Color pressed{0.72f, 0.64f, 0.48f, 1};
  Color disabledColor{0.5f, 0.5f, 0.5f, 1};
  float duration = 0.2f;

  Event<> onClick;
  // Calls that designers set: a click calls `method` by name on `target`.
  struct Call {
    static void Describe(TypeBuilder<Call>& type);
    Ref<SceneObject> target;
    std::string method;
  };
  std::vector<Call> calls;

  // Whether the button reacts. If not, its colliders are disabled too, so that it gets no touches.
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
  // The widget's own colour, and the one that the button gave it last. `Describe` lists these members, so
  // that copies of a button in use have them too.
  std::optional<Color> normalColor_;
  std::optional<Color> shownColor_;
};

}  // namespace engine::ui
