/*
 * Plays named clips in layers, giving each entry of `m_Layers` its own LayeredAnimationPlayable at
 * the same index in `playables_`. Initialize builds that pairing once, from the states and
 * controllers set by designers; calls for a layer then look up its playable and pass the work on.
 * Advance moves the playables by the animator's step, Sample blends them into the pose, and the
 * collected events are sent last. When code adds or removes states, the change is written back to
 * `m_Layers`, which the lookups by clip name read.
 */
#include "engine/scene/animation/LayeredAnimation.h"

#include <algorithm>

#include "engine/SceneObject.h"
#include "engine/base/Log.h"

namespace engine {
namespace {

void CheckClip(const AnimationClip& clip) {
  // Initialize, AddState and the clip setter check a clip before they hand it on, so a playable's
  // AddClip isn't called with a legacy one.
  if (clip.legacy) {
    throw std::invalid_argument(
        Format("Legacy clip {0} cannot be used in this component. Set .legacy property to false before using "
               "this clip",
               clip.name));
  }
}

}  // namespace

void LayeredAnimation::EditorState::Describe(TypeBuilder<EditorState>& type) {
  using Self = EditorState;
  type.Fields<&Self::clip, &Self::name, &Self::defaultState>();
}

void LayeredAnimation::AnimatorController::Describe(TypeBuilder<AnimatorController>& type) {
  using Self = AnimatorController;
  type.Fields<&Self::name, &Self::layer, &Self::animController>();
}

void LayeredAnimation::EditorLayer::Describe(TypeBuilder<EditorLayer>& type) {
  using Self = EditorLayer;
  AddTypes<EditorState, AnimatorController>();
  type.Fields<&Self::weight, &Self::avatarMask, &Self::animControllers, &Self::states>();
}

void LayeredAnimation::State::Describe(TypeBuilder<State>& type) {
  using Self = State;
  type.Properties<&Self::isValid, &Self::layer, &Self::name, &Self::clip, &Self::length, &Self::enabled>();
  // The getter and setter share one name, so lambdas pick the overload for each.
  type.Property(
      "time", [](State& self) { return self.time(); }, [](State& self, float v) { self.time(v); });
  type.Property(
      "normalizedTime", [](State& self) { return self.normalizedTime(); },
      [](State& self, float v) { self.normalizedTime(v); });
  type.Property(
      "speed", [](State& self) { return self.speed(); }, [](State& self, float v) { self.speed(v); });
  type.Property(
      "weight", [](State& self) { return self.weight(); }, [](State& self, float v) { self.weight(v); });
  type.Property(
      "wrapMode", [](State& self) { return self.wrapMode(); },
      [](State& self, WrapMode v) { self.wrapMode(v); });
}

void LayeredAnimation::Describe(TypeBuilder<LayeredAnimation>& type) {
  using Self = LayeredAnimation;
  AddTypes<Animator, QueueMode, EditorLayer, State>();
  type.Base<AnimationClips>();
  type.Fields<&Self::m_Layers, &Self::m_Clip, &Self::m_PlayAutomatically, &Self::m_AnimatePhysics,
              &Self::m_CullingMode, &Self::m_WrapMode>();

  // Scripts get nil instead of a state that isn't valid.
  static constexpr auto kGetState = [](Self& self, const std::string& name, int32_t layer) {
    const State state = self.GetState(name, layer);
    return state ? Value::Of(state) : Value();
  };
  type.Method("GetState", +kGetState).Method("Item", +kGetState);
  // With a name alone, the lookup uses layer 0.
  type.Method("Item", [](Self& self, const std::string& name) { return kGetState(self, name, 0); });
  type.Methods<&Self::GetStates, &Self::GetClip>();
  type.Method("AddClip", [](Self& self, AnimationClip& clip, const std::string& name, int32_t layer) {
    return self.AddClip(clip, name, layer);
  });
  type.Methods<&Self::CrossFade>();
  type.Method("Play", static_cast<bool (Self::*)(std::string_view, int32_t)>(&Self::Play));
  // Ignores its argument: it runs the automatic Play and hands scripts false, as that function has
  // no result.
  type.Method("Play", [](Self& self, int32_t) { return self.Play(), false; });
  type.Method("Stop", static_cast<void (Self::*)()>(&Self::Stop));
  type.Properties<&Self::m_PlayAutomatically>();
  type.Property("layerCount", &Self::GetLayerCount);
}

// ---- States

LayeredAnimationPlayable::StateInfo* LayeredAnimation::State::Find() const {
  // Looks the state up by id on each use instead of keeping a pointer, so a handle whose state or
  // component is gone finds null.
  LayeredAnimationPlayable* const playable = component_ ? component_->FindPlayable(layer_) : nullptr;
  return playable ? playable->FindState(id_) : nullptr;
}

LayeredAnimationPlayable::StateInfo& LayeredAnimation::State::Get() const {
  if (StateInfo* const state = Find()) return *state;
  throw std::logic_error("This StateHandle is not valid");
}

float LayeredAnimation::State::normalizedTime() const {
  const float length = Get().GetLength();
  // A length of 0 counts as 1, which avoids dividing by zero and makes the result the plain time.
  // The result isn't wrapped: time 3 in a 2 second clip gives 1.5.
  return time() / (length == 0 ? 1 : length);
}

void LayeredAnimation::State::normalizedTime(float value) const {
  const float length = Get().GetLength();
  time(value * (length == 0 ? 1 : length));
}

void LayeredAnimation::State::weight(float weight) const {
  // Checked before the lookup, so a negative weight throws this error even on a handle that isn't
  // valid.
  if (weight < 0) throw std::invalid_argument("Weights cannot be negative");
  Get().weight = weight;
}

// ---- Layers

const LayeredAnimation::EditorLayer* LayeredAnimation::FindLayer(int32_t layer) const {
  return layer >= 0 && layer < GetLayerCount() ? &m_Layers[static_cast<size_t>(layer)] : nullptr;
}

LayeredAnimationPlayable* LayeredAnimation::FindPlayable(int32_t layer) {
  // Calls may come before OnCreated, so the first lookup builds the playables.
  if (!initialized_) Initialize();
  return layer >= 0 && layer < std::ssize(playables_) ? &playables_[static_cast<size_t>(layer)] : nullptr;
}

// Being const, this can't build the playables: before Initialize, IsPlaying gives false, and
// GetSpeed and GetClipCount give 0.
const LayeredAnimationPlayable* LayeredAnimation::FindPlayable(int32_t layer) const {
  return layer >= 0 && layer < std::ssize(playables_) ? &playables_[static_cast<size_t>(layer)] : nullptr;
}

LayeredAnimationPlayable* LayeredAnimation::Start(int32_t layer) {
  LayeredAnimationPlayable* const playable = FindPlayable(layer);
  if (playable) {
    // Advance does nothing while the animator is disabled, so each call that starts something
    // turns it on.
    animator().SetEnabled(true);
  } else {
    Log::Error("[{0}] has no animation layer {1}", GetSceneObject().GetName(), layer);
  }
  return playable;
}

void LayeredAnimation::Initialize() {
  // The flag is set before the work, so a lookup made while this runs doesn't begin it again.
  if (std::exchange(initialized_, true)) return;
  animator().updateMode =
      m_AnimatePhysics ? Animator::UpdateMode::AnimatePhysics : Animator::UpdateMode::Normal;
  animator().cullingMode = m_CullingMode;
  // Only logs: `playables_` stays empty then, and every lookup by layer gives null.
  if (m_Layers.empty()) Log::Error("动画层不能小于1");
  playables_.resize(m_Layers.size());
  for (size_t i = 0; i < m_Layers.size(); ++i) {
    EditorLayer& layer = m_Layers[i];
    // This entry has no clip, so the loop below skips it and the playable gets no state for it.
    if (layer.states.empty()) layer.states.push_back({nullptr, kDefaultStateName, true});
    for (const EditorState& state : layer.states) {
      if (!state.clip) continue;
      CheckClip(*state.clip);
      playables_[i].AddClip(*state.clip, state.name);
    }
    for (const AnimatorController& entry : layer.animControllers) {
      if (entry.animController) playables_[i].AddController(entry.name, *entry.animController);
    }
    // Only the first listed controller is enabled here; EnableController selects another by name.
    if (!layer.animControllers.empty()) playables_[i].EnableController(layer.animControllers.front().name);
  }
}

void LayeredAnimation::OnEnabled() {
  Initialize();
  if (!m_PlayAutomatically) return;
  // Stop comes first, so that whatever still plays ends before the default states start.
  Stop();
  Play();
}

void LayeredAnimation::OnDisabled() {
  Stop();
  for (LayeredAnimationPlayable& playable : playables_) playable.Rewind();
}

void LayeredAnimation::Advance(bool fixed) {
  if (!animator_ || !animator_->IsEnabled()) return;
  const float seconds = animator_->GetStep(fixed);
  // A step of 0 still goes on until a pose has been applied once, so that the bones get a first
  // pose while time stands still.
  if (seconds == 0 && isPosed_) return;
  std::vector<AnimationEvent> events;
  if (seconds != 0) {
    for (LayeredAnimationPlayable& playable : playables_) playable.Advance(seconds, events);
  }
  // Time and events go on for an animator that isn't watched; only the work of posing is left out.
  if (animator_->IsWatched()) Sample();
  // Sent last, as events call methods that may add or remove states, which must not happen while
  // the loop above walks the playables.
  if (!events.empty()) SendEvents(GetSceneObject(), events);
}

void LayeredAnimation::Sample() {
  if (!pose_) pose_ = std::make_unique<PoseBlend>(GetTransform());
  // Both lists are read with one index, so `m_Layers` must not get shorter than `playables_`. The
  // lowest layer has full weight, whatever its own `weight` says.
  for (size_t i = 0; i < playables_.size(); ++i)
    playables_[i].AddTo(*pose_, i == 0 ? 1 : m_Layers[i].weight, m_Layers[i].avatarMask.Get());
  isPosed_ |= pose_->Apply();
}

// ---- Playing

void LayeredAnimation::Play() {
  animator().SetEnabled(true);
  if (!m_PlayAutomatically) return;
  // Without this, a call made before OnCreated would loop over no playables and start nothing.
  Initialize();
  for (LayeredAnimationPlayable& playable : playables_) playable.Play(kDefaultStateName);
}

void LayeredAnimation::Stop() {
  for (LayeredAnimationPlayable& playable : playables_) playable.StopAll();
}

bool LayeredAnimation::IsPlaying() const {
  return std::ranges::any_of(playables_, [](const auto& playable) { return playable.IsPlaying(); });
}

bool LayeredAnimation::Play(std::string_view name, int32_t layer) {
  LayeredAnimationPlayable* const playable = Start(layer);
  return playable && playable->Play(name);
}

bool LayeredAnimation::CrossFade(std::string_view name, float seconds, int32_t layer) {
  LayeredAnimationPlayable* const playable = Start(layer);
  return playable && playable->Crossfade(name, seconds);
}

bool LayeredAnimation::CrossFadeQueued(std::string_view name, float seconds, QueueMode mode, int32_t layer) {
  LayeredAnimationPlayable* const playable = Start(layer);
  return playable && playable->CrossfadeQueued(name, seconds, mode);
}

bool LayeredAnimation::PlayQueued(std::string_view name, QueueMode mode, int32_t layer) {
  LayeredAnimationPlayable* const playable = Start(layer);
  return playable && playable->PlayQueued(name, mode);
}

bool LayeredAnimation::Blend(std::string_view name, float weight, float seconds, int32_t layer) {
  LayeredAnimationPlayable* const playable = Start(layer);
  return playable && playable->Blend(name, weight, seconds);
}

bool LayeredAnimation::Stop(std::string_view name, int32_t layer) {
  // Uses FindPlayable instead of Start, so stopping a clip doesn't enable the animator.
  LayeredAnimationPlayable* const playable = FindPlayable(layer);
  return playable && playable->Stop(name);
}

void LayeredAnimation::Rewind(std::string_view name, int32_t layer) {
  if (LayeredAnimationPlayable* const playable = Start(layer)) playable->Rewind(name);
}

void LayeredAnimation::Rewind(int32_t layer) {
  if (LayeredAnimationPlayable* const playable = Start(layer)) playable->Rewind();
}

bool LayeredAnimation::IsPlaying(std::string_view name, int32_t layer) const {
  const LayeredAnimationPlayable* const playable = FindPlayable(layer);
  return playable && playable->IsPlaying(name);
}

LayeredAnimation::State LayeredAnimation::GetState(std::string_view name, int32_t layer) {
  LayeredAnimationPlayable* const playable = FindPlayable(layer);
  const auto* const state = playable ? playable->FindState(name) : nullptr;
  return state ? State(*this, layer, state->id) : State();
}

std::vector<LayeredAnimation::State> LayeredAnimation::GetStates(int32_t layer) {
  std::vector<State> states;
  if (const LayeredAnimationPlayable* const playable = FindPlayable(layer)) {
    for (const auto& state : playable->GetStates()) {
      // GetClipCount applies the same test, so both include clones; RebuildStates leaves out
      // clones as well as id 0.
      if (state.id != 0) states.push_back(State(*this, layer, state.id));
    }
  }
  return states;
}

int32_t LayeredAnimation::GetClipCount(int32_t layer) const {
  const LayeredAnimationPlayable* const playable = FindPlayable(layer);
  if (!playable) return 0;
  return static_cast<int32_t>(
      std::ranges::count_if(playable->GetStates(), [](const auto& state) { return state.id != 0; }));
}

AnimationClip* LayeredAnimation::GetClip(std::string_view name, int32_t layer) {
  const State state = GetState(name, layer);
  if (state) return state.clip();
  Log::Error("{0} GetClip GetState stateName {1} null", GetSceneObject().GetName(), name);
  return nullptr;
}

// ---- States, clips and controllers

bool LayeredAnimation::AddState(AnimationClip& clip, std::string_view name, int32_t layer) {
  CheckClip(clip);
  LayeredAnimationPlayable* const playable = Start(layer);
  if (!playable || !playable->AddClip(clip, name)) return false;
  // GetAnimationClipByName and FindClip read `m_Layers`, so they would miss the new state without
  // this.
  RebuildStates(layer);
  return true;
}

bool LayeredAnimation::RemoveState(std::string_view name, int32_t layer) {
  LayeredAnimationPlayable* const playable = FindPlayable(layer);
  if (!playable || !playable->RemoveClip(name)) return false;
  RebuildStates(layer);
  return true;
}

bool LayeredAnimation::RemoveClip(const AnimationClip& clip, int32_t layer) {
  LayeredAnimationPlayable* const playable = FindPlayable(layer);
  if (!playable || !playable->RemoveClip(clip)) return false;
  RebuildStates(layer);
  return true;
}

// Updates the layer's states in m_Layers. Leaves out clones, as they exist only until a queued play has
// ended.
void LayeredAnimation::RebuildStates(int32_t layer) {
  std::vector<EditorState> states;
  for (const auto& state : FindPlayable(layer)->GetStates()) {
    if (state.id != 0 && !state.IsClone())
      states.push_back({state.clip, state.name, state.name == kDefaultStateName});
  }
  // Replaces the whole list, so entries without a clip vanish: after adding Run to a layer that
  // held only the empty Default entry, the list is just Run. `defaultState` now follows from the
  // name alone.
  m_Layers[static_cast<size_t>(layer)].states = std::move(states);
}

void LayeredAnimation::AddController(engine::AnimatorController& controller, std::string_view name,
                                     int32_t layer) {
  LayeredAnimationPlayable* const playable = Start(layer);
  if (!playable) return;
  playable->AddController(name, controller);
  auto& list = m_Layers[static_cast<size_t>(layer)].animControllers;
  // A name that is already listed has its entry overwritten, so adding it again makes no second
  // entry.
  const auto known = std::ranges::find(list, name, &AnimatorController::name);
  (known == list.end() ? list.emplace_back() : *known) = {std::string(name), layer, &controller};
}

void LayeredAnimation::EnableController(std::string_view name, int32_t layer) {
  if (LayeredAnimationPlayable* const playable = FindPlayable(layer)) playable->EnableController(name);
}

ControllerPlayable* LayeredAnimation::GetControllerPlayable(int32_t layer) {
  const LayeredAnimationPlayable* const playable = FindPlayable(layer);
  return playable ? playable->GetController() : nullptr;
}

std::span<const LayeredAnimation::AnimatorController> LayeredAnimation::GetAnimControllers(
    int32_t layer) const {
  const EditorLayer* const found = FindLayer(layer);
  return found ? std::span<const AnimatorController>(found->animControllers)
               : std::span<const AnimatorController>();
}

void LayeredAnimation::SetParameter(int32_t id, double value) {
  animator().Set(id, value);
  // Only the controllers active now are reached; a value set before EnableController isn't passed
  // on by this function later.
  for (const LayeredAnimationPlayable& playable : playables_) {
    if (ControllerPlayable* const controller = playable.GetController()) controller->Set(id, value);
  }
}

void LayeredAnimation::SetLayerMask(int32_t layer, AvatarMask* mask) {
  // A null mask is ignored, so this can replace a mask but not remove it. Sample reads the mask
  // from here, so a change shows at the next pose.
  if (mask && FindLayer(layer)) m_Layers[static_cast<size_t>(layer)].avatarMask = mask;
}

void LayeredAnimation::SetLayerMask(AvatarMask* mask) {
  for (int32_t layer = 0; layer < GetLayerCount(); ++layer) SetLayerMask(layer, mask);
}

std::vector<AnimationClip*> LayeredAnimation::GetAnimationClips() const {
  std::vector<AnimationClip*> clips;
  for (const EditorLayer& layer : m_Layers) {
    for (const EditorState& state : layer.states) {
      // A clip used by several states is listed once for each.
      if (state.clip) clips.push_back(state.clip.Get());
    }
  }
  return clips;
}

AnimationClip* LayeredAnimation::GetAnimationClipByName(std::string_view name) const {
  // The lowest layer with a match wins.
  for (int32_t layer = 0; layer < GetLayerCount(); ++layer) {
    if (AnimationClip* const clip = GetAnimationClipByName(name, layer)) return clip;
  }
  return nullptr;
}

AnimationClip* LayeredAnimation::GetAnimationClipByName(std::string_view name, int32_t layer) const {
  const EditorLayer* const found = FindLayer(layer);
  if (!found) return nullptr;
  for (const EditorState& state : found->states) {
    // Compares the state's name, which can differ from the clip's own name.
    if (state.clip && state.name == name) return state.clip.Get();
  }
  return nullptr;
}

// ---- The animator

Animator& LayeredAnimation::animator() {
  // Created on first use, so the object needs no Animator of its own beforehand.
  if (!animator_) animator_ = &GetSceneObject().GetOrAddComponent<Animator>();
  return *animator_;
}

void LayeredAnimation::clip(AnimationClip* clip) {
  // Null is allowed and clears the default clip.
  if (clip) CheckClip(*clip);
  m_Clip = clip;
}

void LayeredAnimation::animatePhysics(bool value) {
  // Initialize copies this field to the animator just once, so a later change has to set both;
  // cullingMode does the same.
  m_AnimatePhysics = value;
  animator().updateMode = value ? Animator::UpdateMode::AnimatePhysics : Animator::UpdateMode::Normal;
}

void LayeredAnimation::cullingMode(Animator::CullingMode mode) {
  m_CullingMode = mode;
  animator().cullingMode = mode;
}

// ---- For the simulation

std::optional<AnimationClips::Clip> LayeredAnimation::FindClip(std::string_view name, int32_t layer) const {
  // Works before Initialize, as it reads `m_Layers` instead of the playables.
  const AnimationClip* const clip = GetAnimationClipByName(name, layer);
  return clip ? std::optional(Clip{clip->isLooping}) : std::nullopt;
}

void LayeredAnimation::SetTime(std::string_view name, int32_t layer, float seconds) {
  // A state that isn't there is passed over without an error.
  if (const State state = GetState(name, layer)) state.time(seconds);
}

void LayeredAnimation::SetSpeed(std::string_view name, int32_t layer, float speed) {
  if (const State state = GetState(name, layer)) state.speed(speed);
}

float LayeredAnimation::GetSpeed(std::string_view name, int32_t layer) const {
  const LayeredAnimationPlayable* const playable = FindPlayable(layer);
  const auto* const state = playable ? playable->FindState(name) : nullptr;
  // A missing state gives 0, the same as a state whose speed is 0.
  return state ? state->speed : 0;
}

}  // namespace engine
