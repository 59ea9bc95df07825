/*
 * Plays an AnimatorController on the bones below an object. Advance is the core: it moves the
 * ControllerPlayable on by the time from GetStep, poses the bones through Sample if somebody
 * watches, and then sends the events that were passed. The playable holds the running state and is
 * made on demand by GetPlayable, so dropping it is how the animator starts anew. Time and events
 * go on without viewers, and only the posing is left out.
 */
#include "engine/scene/animation/Animator.h"

#include <algorithm>

#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/scene/rendering/Renderer.h"

namespace engine {

// A free function, because an enum can't have a static Describe method as the classes do.
void DescribeType(TypeBuilder<Animator::UpdateMode>& type) {
  type.Name("Engine.AnimatorUpdateMode");
}

void DescribeType(TypeBuilder<Animator::CullingMode>& type) {
  type.Name("Engine.AnimatorCullingMode");
}

void Animator::Describe(TypeBuilder<Animator>& type) {
  using Self = Animator;
  AddTypes<UpdateMode, CullingMode, AnimatorController>();
  type.In("Engine").Base<Component>();
  type.Fields<&Self::speed, &Self::updateMode, &Self::cullingMode>();
  type.Field("runtimeAnimatorController", &Self::controller_);
  type.Properties<&Self::speed>();
  type.Property("runtimeAnimatorController", &Self::GetController, &Self::SetController);
  type.StaticMethods<&Self::StringToHash>();
  // The methods described here take parameter names and hash them at each call, while the C++
  // methods take the finished id.
  type.Method("SetBool", [](Animator& self, const std::string& name, bool value) {
    self.SetBool(StringToHash(name), value);
  });
  type.Method("SetInteger", [](Animator& self, const std::string& name, int32_t value) {
    self.SetInteger(StringToHash(name), value);
  });
  type.Method("SetFloat", [](Animator& self, const std::string& name, float value) {
    self.SetFloat(StringToHash(name), value);
  });
  type.Method("SetTrigger",
              [](Animator& self, const std::string& name) { self.SetTrigger(StringToHash(name)); });
  type.Method("ResetTrigger",
              [](Animator& self, const std::string& name) { self.ResetTrigger(StringToHash(name)); });
  type.Method("GetBool",
              [](Animator& self, const std::string& name) { return self.GetBool(StringToHash(name)); });
  type.Method("GetInteger",
              [](Animator& self, const std::string& name) { return self.GetInteger(StringToHash(name)); });
  type.Method("GetFloat",
              [](Animator& self, const std::string& name) { return self.GetFloat(StringToHash(name)); });
  // Two overloads: this one leaves layer and time at the defaults of the C++ method, the next one
  // sets both.
  type.Method("Play", [](Animator& self, const std::string& state) { self.Play(state); });
  type.Method("Play", [](Animator& self, const std::string& state, int32_t layer, float normalizedTime) {
    self.Play(state, layer, normalizedTime);
  });
  type.Method("CrossFade", [](Animator& self, const std::string& state, float duration) {
    self.CrossFade(state, duration);
  });
}

void Animator::SetController(AnimatorController* controller) {
  controller_ = controller;
  // The old playable was built from the old controller. GetPlayable makes a new one when it is
  // next needed.
  playable_.reset();
}

ControllerPlayable* Animator::GetPlayable() {
  if (!controller_) return nullptr;
  // Made on first use, so parameters can be set before the first step has run.
  if (!playable_) playable_ = std::make_unique<ControllerPlayable>(*controller_);
  return playable_.get();
}

double Animator::Get(int32_t id) {
  const ControllerPlayable* const playable = GetPlayable();
  // A double holds each int32_t and each float exactly, so one getter and one setter serve all
  // kinds of parameters.
  return playable ? playable->Get(id) : 0;
}

void Animator::Set(int32_t id, double value) {
  if (ControllerPlayable* const playable = GetPlayable()) playable->Set(id, value);
}

void Animator::Play(std::string_view state, int32_t layer, std::optional<float> normalizedTime) {
  ControllerPlayable* const playable = GetPlayable();
  // A missing controller gives the same warning as a missing state.
  if (!playable || !playable->Play(state, layer, normalizedTime))
    Log::Warning("The animator of [{0}] has no state \"{1}\"", GetSceneObject().GetName(), state);
}

void Animator::CrossFade(std::string_view state, float normalizedTransitionDuration, int32_t layer) {
  ControllerPlayable* const playable = GetPlayable();
  if (!playable || !playable->CrossFade(state, normalizedTransitionDuration, layer))
    Log::Warning("The animator of [{0}] has no state \"{1}\"", GetSceneObject().GetName(), state);
}

float Animator::GetStep(bool fixed) const {
  // With AnimatePhysics the fixed step passes and the frame gets 0. With the other two modes it is
  // the reverse.
  if (fixed != (updateMode == UpdateMode::AnimatePhysics)) return 0;
  const FrameTime& time = Service<World>().GetTime();
  const float seconds = fixed                                    ? time.fixedDelta
                        : updateMode == UpdateMode::UnscaledTime ? static_cast<float>(time.realDelta)
                                                                 : time.delta;
  return seconds * speed;
}

void Animator::Advance(float seconds) {
  // A step of 0 still goes on while the bones have no pose yet, so a shown object takes its pose
  // even if its speed is 0 or time stands still.
  if (!controller_ || (seconds == 0 && isPosed_)) return;
  std::vector<AnimationEvent> events;
  if (seconds != 0) GetPlayable()->Advance(seconds, events);
  if (IsWatched()) Sample();
  // Sent last, since the called methods may change or destroy this animator. Nothing of it is used
  // afterwards, and `events` is a local list.
  SendEvents(GetSceneObject(), events);
}

void Animator::Sample() {
  // Kept for later samples, as it depends on the transform and not on the controller.
  if (!pose_) pose_ = std::make_unique<PoseBlend>(GetTransform());
  GetPlayable()->AddTo(*pose_, 1, nullptr);
  // Once true, it stays true until the object is hidden. If Apply returns false the first time,
  // the next step tries again, even one of 0 seconds.
  isPosed_ |= pose_->Apply();
}

void Animator::OnDisabled() {
  // If just the component was disabled, the object is still active, and the playable is kept to go
  // on from the same point.
  if (GetSceneObject().IsActiveInHierarchy()) return;
  playable_.reset();
  isPosed_ = false;
}

bool Animator::IsWatched() const {
  // Without viewers this returns false in all modes. With viewers, only CullCompletely goes on to
  // ask the renderers, and an object without renderers then counts as unwatched.
  if (viewerCount == 0 || cullingMode != CullingMode::CullCompletely) return viewerCount > 0;
  return std::ranges::any_of(GetSceneObject().GetComponentsInChildren<Renderer>(), &Renderer::IsVisible);
}

void SendEvents(const SceneObject& object, std::span<const AnimationEvent> events) {
  // The handle becomes empty when a called method destroys the object, which ends the loop below.
  // The cast is needed because the handle takes a pointer that isn't const.
  const Ref<SceneObject> self(const_cast<SceneObject*>(&object));
  for (const AnimationEvent& event : events) {
    if (!self) return;
    // The string is passed even when it is empty, so the called method always gets one argument.
    const Value argument = Value::Of(event.stringParameter);
    self->SendMessage(event.functionName, {&argument, 1});
  }
}

}  // namespace engine
