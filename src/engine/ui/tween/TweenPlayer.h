// Plays the tweens of an object when its own is clicked.
#pragma once

#include "engine/ui/tween/Tweener.h"

namespace engine::ui {

class TweenPlayer final : public Component {
 public:
  static void Describe(TypeBuilder<TweenPlayer>& type);

  Ref<SceneObject> target;  // the own object without one
  bool includeChildren = false;
  // Toggle goes back from where the last click led.
  Tweener::Direction playDirection = Tweener::Direction::Forward;
  bool resetOnPlay = false;

  void OnClick();
  void Play(bool forward);

 private:
  bool forward_ = false;
};

}  // namespace engine::ui
