// Plays the tweens of `target` when the object with this component is clicked.
#pragma once

#include "engine/ui/tween/Tweener.h"

namespace engine::ui {

class TweenPlayer final : public Component {
 public:
  static void Describe(TypeBuilder<TweenPlayer>& type);

  Ref<SceneObject> target;  // null for the object with this component
  bool includeChildren = false;
  // With Direction::Toggle, each click plays in the opposite direction of the one before.
  Tweener::Direction playDirection = Tweener::Direction::Forward;
  bool resetOnPlay = false;

  void OnClick();
  void Play(bool forward);

 private:
  bool forward_ = false;
};

}  // namespace engine::ui
