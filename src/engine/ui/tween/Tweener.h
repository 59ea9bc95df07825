// Changes a property of its object from one value to another over time. It runs while it is enabled and
// disables itself at its end, so a tween that is enabled in a template plays by itself.
#pragma once

#include "engine/SceneObject.h"
#include "engine/ui/tween/Easing.h"

namespace engine::ui {

class Tweener : public Component {
 public:
  enum class Direction : int32_t { Reverse = -1, Toggle = 0, Forward = 1 };
  static void Describe(TypeBuilder<Tweener>& type);

  Easing method = Easing::Linear;
  float duration = 1;
  float delay = 0;  // seconds before each play
  bool ignoreTimeScale = false;

  // Plays from the present state on, in either direction.
  void PlayForward() { Play(true); }
  void PlayReverse() { Play(false); }
  void Play(bool forward);
  // Applies the start value. The next play runs from one end to the other, in either direction. The tween
  // stays enabled or disabled, as it was.
  void ResetToBeginning();
  Direction GetDirection() const { return forward_ ? Direction::Forward : Direction::Reverse; }
  // How much of the time has passed, from 0 to 1; falls in reverse.
  float GetFactor() const { return static_cast<float>(factor_); }

  // Called at each end, when the tween is disabled already, so that listeners may play it again.
  Event<Tweener*> onFinished;
  Event<Tweener*> onFinishedOnce;  // called only at the next end
  // Replaces all other listeners.
  void SetOnFinished(Event<Tweener*>::Listener listener);
  void SetOnFinishedOnce(Event<Tweener*>::Listener listener);

  void OnFrame() override;

 protected:
  Tweener() = default;
  virtual void Apply(float part) = 0;
  // The tween of this class on an object, set up for a new play from the start; it plays from the next frame.
  template <class T>
  static T& Prepare(SceneObject& object, float duration) {
    T& tween = object.GetOrAddComponent<T>();
    tween.Renew(duration);
    return tween;
  }

 private:
  void Renew(float seconds);
  void Restart() { waited_ = 0, begun_ = false; }
  void Finish();

  double factor_ = 0;
  double waited_ = 0;
  bool forward_ = true;
  bool begun_ = false;    // the first frame was shown
  bool rewound_ = false;  // the next play starts at one end, whatever value is shown now
};
void DescribeType(TypeBuilder<Tweener::Direction>& type);

}  // namespace engine::ui
