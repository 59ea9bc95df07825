// Plays the tweens of `target` when the player's own object is clicked.
#pragma once

#include "engine/ui/tween/Tweener.h"

namespace engine::ui {

class TweenPlayer final : public Component {
 public:
  static void Describe(TypeBuilder<TweenPlayer>& type);

  Ref<SceneObject> target;  // null for the player's own object
  bool includeChildren = false;
  // Direction::Toggle reverses the direction of the last click.
  Tweener::Direction playDirection = Tweener::Direction::Forward;
  bool resetOnPlay = false;

  void OnClick();
  void Play(bool forward);

 private:
  bool forward_ = false;
};

}  // namespace engine::ui
