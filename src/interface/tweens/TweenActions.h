// Plays the actions of an animation that TweenRecords.h declares: moving, turning, scaling, fading and
// others. Each function calls `onDone` when its action has ended, which may be before the function returns.
#pragma once

#include "interface/tweens/TweenRecords.h"

namespace interface {

struct TweenActions : TweenRecords {
  using DoneCallback = std::function<void()>;
  using Method = engine::ui::Easing;
  using Transform = engine::Transform;

  static void PlayTweenPosition(const Position& action, Transform& transform, Method method,
                                const DoneCallback& onDone);
  static void PlayTweenRotation(const Rotation& action, Transform& transform, Method method,
                                const DoneCallback& onDone);
  static void PlayTweenScaling(const Scale& action, Transform& transform, Method method,
                               const DoneCallback& onDone);
  static void PlayTweenAlpha(const Alpha& action, Transform& transform, Method method,
                             const DoneCallback& onDone);
  static void PlayTweenWidgetSize(const WidgetSize& action, Transform& transform, Method method,
                                  const DoneCallback& onDone);
  // Calls `onDone` after `delay` seconds, even if the object is hidden in the meantime.
  static void PlayDelayTween(float delay, const DoneCallback& onDone);
  static void PlayCloseTween(float delay, engine::SceneObject& target, const DoneCallback& onDone);
  static void PlayEventTween(const std::string& eventName, const DoneCallback& onDone);

  // Returns the number in `s`, or `v` if `s` is empty.
  static float Or(const std::string& s, float v);
};

// Prepares relative actions, which move an object by an offset. The object must end at the place where
// designers put it, so it is first moved back by the offset. That start is remembered: otherwise each further
// play would shift the object more.
struct TweenStateAdjustor : TweenRecords {
  void AdjustRelativeOrigin(engine::Transform& transform, const Position& position, const Rotation& rotation,
                            const Scale& scaling);
  void RecoverToOrigianl(engine::Transform& transform) const;

  engine::Vector3 adjustedPos;
  engine::Vector3 adjustedScale;
  engine::Quaternion adjustedRot;
  bool posAdjusted = false;
  bool rotAdjusted = false;
  bool scaleAdjusted = false;
};

// Starts all actions of a step together, and calls a callback when all of them have ended. If another step is
// started before that, the first callback is dropped.
class TweenRun {
 public:
  void Start(engine::Component& owner, const TweenStep& step, TweenActions::DoneCallback onAllDone);
  // Resets and disables all tweens on the object. Otherwise they would go on when the object is shown again.
  void Stop(const engine::SceneObject& object);

 private:
  struct Counts {
    int32_t tweens = 0;
    int32_t finished = 0;
    TweenActions::DoneCallback allDone;
  };
  std::shared_ptr<Counts> counts_;
};

// Blocks touches in the whole interface until `End` is called or the game is paused.
class InputPause {
 public:
  void Begin();
  void End() { held_.reset(); }
  // Call it in every frame. Allows touches again if the game is paused: the animation might then never end.
  void Update();

 private:
  std::shared_ptr<void> held_;
};

}  // namespace interface
