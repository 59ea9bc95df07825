// Starts the actions of declared animations. Each calls `onDone` when it ends, perhaps before it returns.
#pragma once

#include "interface/tweens/TweenRecords.h"

namespace interface {

struct TweenActions : TweenRecords {
  using Done = std::function<void()>;
  using Method = engine::ui::Easing;
  using Transform = engine::Transform;

  static void PlayTweenPosition(const Position& action, Transform& transform, Method method,
                                const Done& onDone);
  static void PlayTweenRotation(const Rotation& action, Transform& transform, Method method,
                                const Done& onDone);
  static void PlayTweenScaling(const Scale& action, Transform& transform, Method method, const Done& onDone);
  static void PlayTweenAlpha(const Alpha& action, Transform& transform, Method method, const Done& onDone);
  static void PlayTweenWidgetSize(const WidgetSize& action, Transform& transform, Method method,
                                  const Done& onDone);
  // By the wall clock; it goes on when the object is hidden.
  static void PlayDelayTween(float delay, const Done& onDone);
  static void PlayCloseTween(float delay, engine::SceneObject& target, const Done& onDone);
  static void PlayEventTween(const std::string& eventName, const Done& onDone);

  // `v` for an empty text.
  static float Or(const std::string& s, float v);
};

// Relative moves end where the object was laid out, so it starts that much before. This remembers where, so
// that the next play doesn't shift it further.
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

// Starts everything of a step together and tells when all of it has ended. A new start forgets the last one.
class TweenRun {
 public:
  void Start(engine::Component& owner, const TweenStep& step, TweenActions::Done onAllDone);
  // All animations of the object go back to their beginning, and don't play by themselves when it is shown
  // again.
  void Stop(const engine::SceneObject& object);

 private:
  struct Counts {
    int32_t tweens = 0;
    int32_t finished = 0;
    TweenActions::Done all_done;
  };
  std::shared_ptr<Counts> counts_;
};

// Holds the whole interface's touches off until it ends or stands still with the game.
class InputPause {
 public:
  void Begin();
  void End() { held_.reset(); }
  // Every frame: what waits for a paused game might never end.
  void Update();

 private:
  std::shared_ptr<void> held_;
};

}  // namespace interface
