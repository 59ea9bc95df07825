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

  // Plays from the current state towards the end value (forward) or towards the start value (reverse).
  void PlayForward() { Play(true); }
  void PlayReverse() { Play(false); }
  void Play(bool forward);
  // Applies the start value. The next play then begins at the start value if it goes forward, and at the end
  // value if it goes in reverse. The tween stays enabled or disabled, as it was.
  void ResetToBeginning();
  Direction GetDirection() const { return forward_ ? Direction::Forward : Direction::Reverse; }
  // The part of the duration that has passed, from 0 to 1. It falls when the tween plays in reverse.
  float GetFactor() const { return static_cast<float>(factor_); }

  // Called whenever the tween has finished. The tween is disabled by then, so listeners may play it again.
  Event<Tweener*> onFinished;
  Event<Tweener*> onFinishedOnce;  // called only the next time the tween finishes
  // Replaces all other listeners.
  void SetOnFinished(Event<Tweener*>::Listener listener);
  void SetOnFinishedOnce(Event<Tweener*>::Listener listener);

  void OnFrame() override;

 protected:
  Tweener() = default;
  virtual void Apply(float part) = 0;
  // Returns the object's tween of the class T, added if missing. It plays from the start, beginning in the
  // next frame.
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
  bool begun_ = false;    // the current play has had its first frame
  bool rewound_ = false;  // the next play starts at one end, not at the current value
};
void DescribeType(TypeBuilder<Tweener::Direction>& type);

}  // namespace engine::ui
