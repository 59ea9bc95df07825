/*
 * Moves a fraction between 0 and 1 by the time of each frame and hands its eased value to Apply of
 * the subclass. Play and Renew set the direction, restart the delay and enable the component;
 * OnFrame then advances it until Finish disables it and calls the listeners. Play without a rewind
 * keeps the fraction, so turning round halfway takes half the duration.
 */
#include "engine/ui/tween/Tweener.h"

#include "engine/World.h"

namespace engine::ui {

void Tweener::Describe(TypeBuilder<Tweener>& type) {
  using Self = Tweener;
  type.In("Engine.UI").Base<Component>();
  type.Fields<&Self::method, &Self::duration, &Self::delay, &Self::ignoreTimeScale>();
  type.Properties<&Self::method, &Self::duration, &Self::delay, &Self::ignoreTimeScale>();
  type.Property("direction", &Self::GetDirection).Property("tweenFactor", &Self::GetFactor);
  type.Methods<&Self::PlayForward, &Self::PlayReverse, &Self::Play, &Self::ResetToBeginning,
               &Self::SetOnFinished>();
}

void DescribeType(TypeBuilder<Tweener::Direction>& type) {
  type.In("Engine.UI.Tweener");
}

void Tweener::Play(bool forward) {
  if (rewound_) {
    factor_ = forward ? 0 : 1;
    Apply(forward ? 0.0f : 1.0f);
  }
  rewound_ = false;
  forward_ = forward;
  Restart();
  SetEnabled(true);
}

void Tweener::ResetToBeginning() {
  factor_ = 0;
  forward_ = true;
  rewound_ = true;
  Restart();
  Apply(0);
}

void Tweener::Renew(float seconds) {
  // A reused tween keeps its `method` and `ignoreTimeScale`, but its old listeners are dropped
  // without a call.
  duration = seconds;
  delay = 0;
  onFinished.Clear();
  onFinishedOnce.Clear();
  factor_ = 0;
  forward_ = true;
  rewound_ = false;
  Restart();
  SetEnabled(true);
}

void Tweener::SetOnFinished(Event<Tweener*>::Listener listener) {
  onFinished.Clear();
  onFinishedOnce.Clear();
  if (listener) onFinished.Add(std::move(listener));
}

void Tweener::SetOnFinishedOnce(Event<Tweener*>::Listener listener) {
  SetOnFinished({});
  if (listener) onFinishedOnce.Add(std::move(listener));
}

void Tweener::OnFrame() {
  const FrameTime& time = Service<World>().GetTime();
  // A frame uses up the rewind, so a later Play goes on from the current value.
  rewound_ = false;
  // Skip the time of the first frame, as it includes loading. A frame of length 0 doesn't count as the first.
  const double delta = ignoreTimeScale ? time.realDelta : time.delta;
  double passed = begun_ ? delta : 0;
  begun_ = begun_ || delta > 0;
  if (waited_ < delay) {
    waited_ += passed;
    // Time beyond the delay counts for the movement: with a delay of 0.5, 0.4 waited and a frame
    // of 0.2, 0.1 is left.
    passed = waited_ - delay;
    if (passed < 0) return;
  }
  // Without a duration, one step covers the whole way, even in the first frame, whose time is
  // skipped.
  const double step = duration > 0 ? passed / duration : 1;
  factor_ += forward_ ? step : -step;
  // The sum of all frame times may miss the end by a rounding error.
  constexpr double kNear = 1e-6;
  const bool over = forward_ ? factor_ >= 1 - kNear : factor_ <= kNear;
  if (over) factor_ = forward_ ? 1 : 0;
  Apply(Ease(method, static_cast<float>(factor_)));
  if (over) Finish();
}

void Tweener::Finish() {
  SetEnabled(false);
  // Both lists are taken before any call, so a listener can set new ones without changing this
  // round or losing them.
  const auto once = std::exchange(onFinishedOnce, {});
  const auto lasting = onFinished;
  lasting(this);
  once(this);
}

}  // namespace engine::ui
