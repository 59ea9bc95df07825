/*
 * Turns the records of an animation step into engine tweens, timers and messages, and reports when
 * they have ended. `TweenRun::Start` gives each enabled action the same counting callback; the
 * `TweenActions` functions work out a target value and pass the callback to `SetUp`, which wraps
 * it in an `Ending`. Starting another step replaces the shared counts, so late callbacks of the
 * old step have no effect. For relative actions, `TweenStateAdjustor` must set the start before
 * the step is played.
 */
#include "interface/tweens/TweenActions.h"

#include "core/Messenger.h"
#include "core/TimeInfoManager.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/ui/tween/Tweens.h"
#include "launcher/GameManager.h"

namespace interface {

using engine::Quaternion;
using engine::Transform;
using engine::Vector3;
using engine::ui::Tweener;

namespace {

// Calls `done` once: when its tween ends, or when a script or another animation takes the tween over, which
// drops the callback.
struct Ending {
  explicit Ending(TweenActions::DoneCallback onDone) : done(std::move(onDone)) {}
  // A copy would call `done` a second time from its own destructor.
  Ending(const Ending&) = delete;
  ~Ending() { End(); }
  void End() {
    // Empty `done` before the call, so that the destructor or a nested `End` finds nothing left to
    // call.
    if (const auto call = std::exchange(done, nullptr)) call();
  }
  TweenActions::DoneCallback done;
};

void SetUp(Tweener& tween, TweenActions::Method method, float delay,
           const TweenActions::DoneCallback& onDone) {
  tween.method = method;
  tween.delay = delay;
  // The lambda may be copied but `Ending` may not, so all copies share one, which is destroyed
  // with the last of them.
  tween.SetOnFinished([ending = std::make_shared<Ending>(onDone)](Tweener*) { ending->End(); });
}

// An empty text means no change along that axis.
template <class T>
Vector3 Offset(const T& action) {
  return {TweenActions::Or(action.x, 0), TweenActions::Or(action.y, 0), 0};
}

template <class T>
Vector3 Replaced(const T& action, Vector3 current) {
  return {TweenActions::Or(action.x, current.x), TweenActions::Or(action.y, current.y), current.z};
}

Vector3 TurnOffset(const TweenRecords::Rotation& action) {
  return {TweenActions::Or(action.x, 0), TweenActions::Or(action.y, 0), TweenActions::Or(action.z, 0)};
}

}  // namespace

float TweenActions::Or(const std::string& s, float v) {
  return s.empty() ? v : engine::ParseFloat(s);
}

// From (5, 7), the texts "20" and "" lead to (25, 7) if the action is relative and to (20, 7) if
// not.
void TweenActions::PlayTweenPosition(const Position& action, Transform& transform, Method method,
                                     const DoneCallback& onDone) {
  const Vector3 current = transform.GetLocalPosition();
  const Vector3 target = action.relative ? current + Offset(action) : Replaced(action, current);
  SetUp(engine::ui::TweenPosition::Begin(transform.GetSceneObject(), action.duration, target), method,
        action.delay, onDone);
}

void TweenActions::PlayTweenRotation(const Rotation& action, Transform& transform, Method method,
                                     const DoneCallback& onDone) {
  const Vector3 current = transform.GetLocalEulerAngles();
  Vector3 target = Replaced(action, current);
  target.z = Or(action.z, current.z);
  // The sum is not brought back into one full turn: 350 degrees plus "20" makes 370.
  if (action.relative) target = current + TurnOffset(action);
  SetUp(engine::ui::TweenRotation::Begin(transform.GetSceneObject(), action.duration, target), method,
        action.delay, onDone);
}

void TweenActions::PlayTweenScaling(const Scale& action, Transform& transform, Method method,
                                    const DoneCallback& onDone) {
  const Vector3 current = transform.GetLocalScale();
  // A relative scale is added, not multiplied: 2 with "0.5" becomes 2.5. Whatever z was, its
  // target is 1.
  Vector3 target = action.relative ? current + Offset(action) : Replaced(action, current);
  target.z = 1;
  SetUp(engine::ui::TweenScale::Begin(transform.GetSceneObject(), action.duration, target), method,
        action.delay, onDone);
}

void TweenActions::PlayTweenAlpha(const Alpha& action, Transform& transform, Method method,
                                  const DoneCallback& onDone) {
  auto& tween = engine::ui::TweenAlpha::Begin(transform.GetSceneObject(), action.duration, action.to);
  // Unlike the actions above, a fade starts from the record's value and not from the object's
  // present one.
  tween.from = action.from;
  // At once, as the tween may begin with a delay.
  tween.SetValue(action.from);
  SetUp(tween, method, action.delay, onDone);
}

void TweenActions::PlayTweenWidgetSize(const WidgetSize& action, Transform& transform, Method method,
                                       const DoneCallback& onDone) {
  engine::SceneObject& object = transform.GetSceneObject();
  // The number of tweens to wait for, 0 to 2. Both callbacks share it through the pointer, and the
  // last tween to end calls `onDone`.
  const auto left = std::make_shared<int32_t>(!action.w.empty() + !action.h.empty());
  // Call `onDone` here if neither width nor height changes: no tween would call it.
  if (*left == 0) return onDone();
  const DoneCallback one = [left, onDone] {
    if (--*left == 0) onDone();
  };
  if (!action.w.empty()) {
    const int32_t width = engine::ParseInt32(action.w);
    SetUp(engine::ui::TweenWidth::Begin(object, action.duration, width), method, action.delay, one);
  }
  if (!action.h.empty()) {
    // If this text is not a number, the width's tween may already be running. `*left` then stops
    // at 1 and `onDone` is not called from here, so `TweenRun::Start`, which catches the error,
    // counts the action just once.
    const int32_t height = engine::ParseInt32(action.h);
    SetUp(engine::ui::TweenHeight::Begin(object, action.duration, height), method, action.delay, one);
  }
}

void TweenActions::PlayDelayTween(float delay, const DoneCallback& onDone) {
  // The negated test also lets a delay that is NaN end at once.
  if (!(delay > 0)) return onDone();
  // Wait for at least 1 ms. With 0 ms the timer would call `onDone` within this call.
  core::TimeInfoManager::StartTimer(std::max(1, engine::TruncateTo<int32_t>(delay * 1000)), 0, onDone);
}

void TweenActions::PlayCloseTween(float delay, engine::SceneObject& target, const DoneCallback& onDone) {
  PlayDelayTween(delay, [hidden = engine::Ref(&target), onDone] {
    // Hide first, so that `onDone` finds the object inactive. A target destroyed in the meantime
    // still counts as closed.
    if (hidden) hidden->SetActive(false);
    onDone();
  });
}

void TweenActions::PlayEventTween(const std::string& eventName, const DoneCallback& onDone) {
  // Catch errors of the event's listeners: the other actions must go on.
  try {
    core::Messenger::Broadcast(core::Message<>{eventName});
  } catch (const std::exception& error) {
    engine::Log::Error("{0}: {1}", eventName, error.what());
  }
  onDone();
}

// ---- Position, rotation and scale from which relative actions start

void TweenStateAdjustor::AdjustRelativeOrigin(Transform& transform, const Position& position,
                                              const Rotation& rotation, const Scale& scaling) {
  const auto wanted = [](const auto& action) { return action.enable && action.relative; };
  // With an offset of 30, an object placed at 100 goes to 70, and the tween brings it back to 100.
  // The next play finds it at 100, not at 70, and subtracts again; an object still at 70 is left
  // there.
  if (wanted(position) && (!posAdjusted || !(transform.GetLocalPosition() == adjustedPos))) {
    adjustedPos = transform.GetLocalPosition() - Offset(position);
    transform.SetLocalPosition(adjustedPos);
    posAdjusted = true;
  }
  if (wanted(rotation) && (!rotAdjusted || !(transform.GetLocalRotation() == adjustedRot))) {
    // The offset is subtracted in Euler angles, while the test above compares quaternions.
    adjustedRot = Quaternion::Euler(transform.GetLocalEulerAngles() - TurnOffset(rotation));
    transform.SetLocalRotation(adjustedRot);
    rotAdjusted = true;
  }
  if (wanted(scaling) && (!scaleAdjusted || !(transform.GetLocalScale() == adjustedScale))) {
    adjustedScale = transform.GetLocalScale() - Offset(scaling);
    transform.SetLocalScale(adjustedScale);
    scaleAdjusted = true;
  }
}

// Puts back only the starts that have been remembered. `AdjustRelativeOrigin` recognises these
// values and does not subtract again, so call this before replaying an animation that stopped
// halfway.
void TweenStateAdjustor::RecoverToOrigianl(Transform& transform) const {
  if (posAdjusted) transform.SetLocalPosition(adjustedPos);
  if (rotAdjusted) transform.SetLocalRotation(adjustedRot);
  if (scaleAdjusted) transform.SetLocalScale(adjustedScale);
}

// ---- Whole steps

void TweenRun::Start(engine::Component& owner, const TweenStep& step, TweenActions::DoneCallback onAllDone) {
  const auto counts = std::make_shared<Counts>();
  // Replace the old counts before starting tweens: taking over a tween calls its old callback,
  // which must find its own step gone.
  counts_ = counts;
  counts->allDone = std::move(onAllDone);
  // Count all actions before starting any: some of them end at once, and the step must not end with them.
  for (const bool enabled :
       {step.position.enable, step.rotation.enable, step.scaling.enable, step.alpha.enable, step.size.enable,
        step.close.enable, step.eventAction.enable}) {
    counts->tweens += enabled;
  }
  // With nothing to play, the callback runs within this call.
  if (counts->tweens == 0) return counts->allDone();
  // A weak pointer, as tweens and timers may hold this callback after another step has replaced
  // the counts.
  const TweenActions::DoneCallback one = [weak = std::weak_ptr(counts)] {
    const auto run = weak.lock();
    // `run` keeps the counts alive during `allDone`, which may itself start the next step and
    // replace them.
    if (run && ++run->finished == run->tweens) run->allDone();
  };

  // Starts one action. If that fails, the action counts as finished.
  const auto start = [&](const auto& action, auto&& play) {
    // Taking over a tween can run the callback of another animation, which may stop this run or
    // start another step. The remaining actions are then skipped.
    if (!action.enable || counts != counts_) return;
    try {
      play(action);
    } catch (const engine::ConversionError& error) {
      engine::Log::Error("[{0}]: {1}", owner.GetSceneObject().GetName(), error.what());
      one();
    }
  };
  Transform& transform = owner.GetTransform();
  using Actions = TweenActions;
  start(step.position, [&](auto& a) { Actions::PlayTweenPosition(a, transform, step.method, one); });
  start(step.rotation, [&](auto& a) { Actions::PlayTweenRotation(a, transform, step.method, one); });
  start(step.scaling, [&](auto& a) { Actions::PlayTweenScaling(a, transform, step.method, one); });
  start(step.alpha, [&](auto& a) { Actions::PlayTweenAlpha(a, transform, step.method, one); });
  start(step.size, [&](auto& a) { Actions::PlayTweenWidgetSize(a, transform, step.method, one); });
  // Without a delay this hides the object within the call, so the tweens are started first.
  start(step.close, [&](auto& a) {
    Actions::PlayCloseTween(a.delay, a.target ? *a.target : owner.GetSceneObject(), one);
  });
  // Send the event even if another action of this step has already closed the object.
  if (step.eventAction.enable) {
    Actions::PlayEventTween(step.eventAction.eventName, [&] {
      // The listeners may have started another step. The weak pointer in `one` would not show
      // that, because `counts` still keeps the old step's numbers alive here.
      if (counts == counts_) one();
    });
  }
}

void TweenRun::Stop(const engine::SceneObject& object) {
  // Forget the step first, so that callbacks set off by resetting the tweens no longer reach it.
  counts_.reset();
  for (auto* tween : object.GetComponents<engine::ui::Tweener>()) {
    tween->ResetToBeginning();
    tween->SetEnabled(false);
  }
}

void InputPause::Begin() {
  // A second `Begin` keeps the present hold. Holds are not counted, so one `End` releases it.
  if (const auto& manager = Vantorel::GameManager::Instance; manager && !held_)
    held_ = manager->HoldUIEvents();
}

void InputPause::Update() {
  // After a release here, touches stay allowed until the next `Begin`, even if time runs on again.
  if (held_ && engine::Service<engine::World>().GetTime().scale <= 0) End();
}

}  // namespace interface
