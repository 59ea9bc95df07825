// Plays the animation actions that TweenRecords.h declares: moving, turning, scaling, fading and others. Each
// function calls `onDone` when its action ends, perhaps before it returns.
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
  // Uses a timer, which goes on while the object is hidden.
  static void PlayDelayTween(float delay, const DoneCallback& onDone);
  static void PlayCloseTween(float delay, engine::SceneObject& target, const DoneCallback& onDone);
  static void PlayEventTween(const std::string& eventName, const DoneCallback& onDone);

  // The number in `s`, or `v` if `s` is empty.
  static float Or(const std::string& s, float v);
};

// Relative actions move an object by an offset and must end at its designed place. So this first moves the
// object back by the offset. It remembers that start, as a second play would otherwise shift the object
// further.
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

// Starts all actions of a step together and calls back when all have ended. A new start drops the callback of
// the step before.
class TweenRun {
 public:
  void Start(engine::Component& owner, const TweenStep& step, TweenActions::DoneCallback onAllDone);
  // Resets all tweens of the object and disables them, so that they don't play when it is shown again.
  void Stop(const engine::SceneObject& object);

 private:
  struct Counts {
    int32_t tweens = 0;
    int32_t finished = 0;
    TweenActions::DoneCallback allDone;
  };
  std::shared_ptr<Counts> counts_;
};

// Blocks touches for the whole interface until `End`, or until the game is paused.
class InputPause {
 public:
  void Begin();
  void End() { held_.reset(); }
  // Call it in every frame. Ends the block in a paused game, where the animation might never end.
  void Update();

 private:
  std::shared_ptr<void> held_;
};

}  // namespace interface
