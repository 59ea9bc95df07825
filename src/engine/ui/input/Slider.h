// A progress bar whose value the user sets by touch.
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
  // Called with the touched place, from 0 at the track's empty end to 1: `Grab` for a press, `MoveTo` while
  // the finger moves.
  virtual void MoveTo(float place) { SetValue(place); }
  virtual void Grab(float place) { MoveTo(place); }

 private:
  // Also takes touches of `part`, as the track and the thumb may have colliders of their own.
  void ListenTo(SceneObject& part);
  template <class Use>
  void WithPlace(Use&& use);
};

}  // namespace engine::ui
