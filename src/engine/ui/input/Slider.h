// A bar that a finger sets.
#pragma once

#include "engine/ui/input/ProgressBar.h"

namespace engine::ui {

class Slider : public ProgressBar {
 public:
  static void Describe(TypeBuilder<Slider>& type);
  void OnCreated() override;
  void OnPress(bool pressed);
  void OnDrag(Vector2 delta);

 protected:
  // A finger went to this place on the track; a press begins with `Grab`.
  virtual void MoveTo(float place) { SetValue(place); }
  virtual void Grab(float place) { MoveTo(place); }

 private:
  // Also takes touches of `part`, as the track and the thumb may have colliders of their own.
  void ListenTo(SceneObject& part);
  template <class Use>
  void WithPlace(Use&& use);
};

}  // namespace engine::ui
