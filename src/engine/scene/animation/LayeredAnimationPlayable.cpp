/*
 * Gives each clip state a time and a weight, which plays, fades and queued clones change. Names
 * lead to states, while plays and queue entries go by id, since adding a state can move the
 * elements of `states_`. Advance moves the times, collects events, ends clips, starts due queue
 * entries and frees stopped clones; AddTo then only reads the result and hands it to a PoseBlend
 * as samples. An id of 0 marks an unused element, so a removed state leaves a gap for a later one.
 */
#include "engine/scene/animation/LayeredAnimationPlayable.h"

#include <algorithm>

#include "engine/base/Log.h"

namespace engine {

using StateInfo = LayeredAnimationPlayable::StateInfo;

bool StateInfo::Loops() const {
  return wrapMode == WrapMode::Loop || (wrapMode != WrapMode::Once && clip && clip->isLooping);
}

// ---- States

StateInfo* LayeredAnimationPlayable::FindState(std::string_view name) {
  for (StateInfo& state : states_) {
    if (state.id != 0 && state.name == name) return &state;
  }
  return nullptr;
}

const StateInfo* LayeredAnimationPlayable::FindState(std::string_view name) const {
  return const_cast<LayeredAnimationPlayable*>(this)->FindState(name);
}

StateInfo* LayeredAnimationPlayable::FindState(uint32_t id) {
  // Unused elements have id 0 too, so a search for 0 can hit one; the next line turns that into
  // null.
  const auto found = std::ranges::find(states_, id, &StateInfo::id);
  return id == 0 || found == states_.end() ? nullptr : &*found;
}

StateInfo* LayeredAnimationPlayable::FindOrLog(std::string_view name, std::string_view error) {
  StateInfo* const state = FindState(name);
  if (!state) Log::Error(error, name);
  return state;
}

// The returned reference holds until the next Insert, as emplace can move all elements. A reused
// element has its default values already, because Remove resets it.
StateInfo& LayeredAnimationPlayable::Insert(AnimationClip& clip, std::string name) {
  auto slot = std::ranges::find(states_, 0u, &StateInfo::id);
  if (slot == states_.end()) slot = states_.emplace(slot);
  slot->clip = &clip;
  slot->id = ++lastID_;
  slot->wrapMode = clip.wrapMode;
  slot->name = std::move(name);
  return *slot;
}

uint32_t LayeredAnimationPlayable::Clone(const StateInfo& state) {
  // Read before Insert, which can move the elements and leave `state` dangling.
  const uint32_t original = state.id;
  StateInfo& clone = Insert(*state.clip, state.name + "Queued Clone");
  clone.cloneOf = original;
  return clone.id;
}

void LayeredAnimationPlayable::Remove(StateInfo& state) {
  // Goes first, as the reset below clears the id that the entries are matched by. The element
  // stays in the list, so loops over `states_` may call Remove.
  std::erase_if(queue_, [&](const QueuedState& queued) { return queued.state == state.id; });
  state = {};
}

bool LayeredAnimationPlayable::AddClip(AnimationClip& clip, std::string_view name) {
  if (FindState(name)) {
    Log::Error("Cannot add state with name {0}, because a state with that name already exists", name);
    return false;
  }
  Insert(clip, std::string(name));
  return true;
}

bool LayeredAnimationPlayable::RemoveClip(std::string_view name) {
  StateInfo* const state =
      FindOrLog(name, "Cannot remove state with name {0}, because a state with that name doesn't exist");
  if (!state) return false;
  StopWithClones(*state);
  Remove(*state);
  return true;
}

bool LayeredAnimationPlayable::RemoveClip(const AnimationClip& clip) {
  bool removed = false;
  for (StateInfo& state : states_) {
    if (state.id == 0 || state.clip != &clip) continue;
    Remove(state);
    removed = true;
  }
  return removed;
}

// ---- Playing

void LayeredAnimationPlayable::Enable(StateInfo& state) {
  if (state.enabled) return;
  state.enabled = true;
  state.endWeight = 0;
  // Restart a clip that ran to its end.
  const bool backwards = state.speed < 0;
  // With a length of 2, a state that stopped at 2.03 starts again at 0, and one that stopped at
  // 0.8 goes on from there. A backward state at 0, such as a new one, starts at 2.
  if (!state.Loops() && (backwards ? state.time <= 0 : state.time >= state.GetLength()))
    state.time = backwards ? state.GetLength() : 0;
}

// Stops the state but keeps its time, so that it can go on from there.
void LayeredAnimationPlayable::StopState(StateInfo& state) {
  state.enabled = state.fading = false;
  state.fadeSpeed = state.targetWeight = state.weight = state.endWeight = 0;
  state.readyForCleanup = state.IsClone();
}

void LayeredAnimationPlayable::FadeTo(StateInfo& state, float weight, float seconds) {
  const float way = std::abs(state.weight - weight);
  if (way == 0 || seconds <= 0) {
    state.weight = state.targetWeight = weight;
    state.fadeSpeed = 0;
    state.fading = false;
    // Stop the state here, as a state that never gained any weight has nothing to fade.
    if (weight == 0) StopState(state);
    return;
  }
  const float speed = way / seconds;
  // Keeps a faster fade to the same target. A fade from 0 to 1 in 0.3 seconds has speed 3.3; asked
  // for again at weight 0.5, it would drop to 1.7, and calls in every frame would slow it down
  // more and more.
  if (state.fading && std::abs(state.targetWeight - weight) < 1e-6f && speed < state.fadeSpeed) return;
  state.targetWeight = weight;
  state.fadeSpeed = speed;
  state.fading = true;
}

bool LayeredAnimationPlayable::Play(std::string_view name) {
  const StateInfo* const state =
      FindOrLog(name, "Cannot play state with name {0} because there is no state with that name");
  if (!state) return false;
  Play(state->id);
  return true;
}

void LayeredAnimationPlayable::Play(uint32_t id) {
  // The clones that waited here are stopped by the loop below, which marks them for cleanup.
  queue_.clear();
  for (StateInfo& state : states_) {
    if (state.id == 0) continue;
    if (state.id != id) {
      StopState(state);
      continue;
    }
    Enable(state);
    state.fading = false;
    state.fadeSpeed = 0;
    state.weight = state.targetWeight = 1;
  }
}

void LayeredAnimationPlayable::StopWithClones(StateInfo& state) {
  const uint32_t id = state.id;
  StopState(state);
  // Matches entries for clones of `state`, and for `state` itself if it is a waiting clone.
  // StopState marks them, so that the next Advance frees their elements.
  std::erase_if(queue_, [&](const QueuedState& queued) {
    StateInfo* const clone = FindState(queued.state);
    if (!clone || (clone->id != id && clone->cloneOf != id)) return false;
    StopState(*clone);
    return true;
  });
}

bool LayeredAnimationPlayable::Crossfade(std::string_view name, float seconds) {
  const StateInfo* const state =
      FindOrLog(name, "Cannot crossfade to state with name {0} because there is no state with that name");
  if (!state) return false;
  // Without a fade this becomes Play, which also empties the queue; a real fade leaves the queue
  // as it is.
  seconds <= 0 ? Play(state->id) : Crossfade(state->id, seconds);
  return true;
}

void LayeredAnimationPlayable::Crossfade(uint32_t id, float seconds) {
  for (StateInfo& state : states_) {
    if (state.id == id) Enable(state);
    if (state.enabled) FadeTo(state, state.id == id ? 1 : 0, seconds);
  }
}

bool LayeredAnimationPlayable::CrossfadeQueued(std::string_view name, float seconds, QueueMode mode) {
  const StateInfo* const state = FindOrLog(
      name, "Cannot queue crossfade to state with name {0} because there is no state with that name");
  if (!state) return false;
  // The clone has its own time and weight, so a clip can be queued while it plays and fade from
  // its end into its own beginning.
  Queue(Clone(*state), seconds, mode);
  return true;
}

bool LayeredAnimationPlayable::PlayQueued(std::string_view name, QueueMode mode) {
  const StateInfo* const state =
      FindOrLog(name, "Cannot queue Play to state with name {0} because there is no state with that name");
  if (!state) return false;
  Queue(Clone(*state), 0, mode);
  return true;
}

void LayeredAnimationPlayable::Queue(uint32_t clone, float seconds, QueueMode mode) {
  if (mode != QueueMode::PlayNow) {
    queue_.push_back({clone, seconds});
  } else {
    seconds <= 0 ? Play(clone) : Crossfade(clone, seconds);
  }
}

bool LayeredAnimationPlayable::Blend(std::string_view name, float weight, float seconds) {
  StateInfo* const state =
      FindOrLog(name, "Cannot blend state with name {0} because there is no state with that name");
  if (!state) return false;
  Enable(*state);
  FadeTo(*state, weight, seconds);
  return true;
}

bool LayeredAnimationPlayable::Stop(std::string_view name) {
  StateInfo* const state =
      FindOrLog(name, "Cannot stop state with name {0} because there is no state with that name");
  if (!state) return false;
  StopWithClones(*state);
  return true;
}

void LayeredAnimationPlayable::StopAll() {
  queue_.clear();
  for (StateInfo& state : states_) {
    if (state.id != 0) StopState(state);
  }
}

void LayeredAnimationPlayable::Rewind(std::string_view name) {
  StateInfo* const state =
      FindOrLog(name, "Cannot Rewind state with name {0} because there is no state with that name");
  if (state) state->time = 0;
}

void LayeredAnimationPlayable::Rewind() {
  for (StateInfo& state : states_) state.time = 0;
}

bool LayeredAnimationPlayable::IsPlaying(std::string_view name) const {
  const StateInfo* const found = FindState(name);
  return found && std::ranges::any_of(states_, [&](const StateInfo& state) {
           return state.enabled && (state.id == found->id || state.cloneOf == found->id);
         });
}

bool LayeredAnimationPlayable::IsPlaying() const {
  return std::ranges::any_of(states_, &StateInfo::enabled);
}

// ---- Controllers

void LayeredAnimationPlayable::AddController(std::string_view name, AnimatorController& controller) {
  auto& known = controllers_[std::string(name)];
  if (known && known->GetController() == &controller) return;
  // Has to be asked before the next line destroys the old playable, or `controller_` would be left
  // pointing to it. A new, empty entry doesn't count as active, even while `controller_` is null.
  const bool active = known && known.get() == controller_;
  known = std::make_unique<ControllerPlayable>(controller);
  if (active) controller_ = known.get();
}

void LayeredAnimationPlayable::EnableController(std::string_view name) {
  const auto found = controllers_.find(name);
  if (found != controllers_.end()) controller_ = found->second.get();
}

// ---- Frames

// Seconds until the last playing state ends; below 0 when none plays.
float LayeredAnimationPlayable::GetRemainingTime() const {
  constexpr float kForever = std::numeric_limits<float>::infinity();
  float longest = -1;
  for (const StateInfo& state : states_) {
    if (!state.enabled) continue;
    // Such a state never reaches an end by itself, so queued entries wait until something stops
    // it.
    if (state.Loops() || state.speed == 0) return kForever;
    const auto time = static_cast<float>(state.time);
    // At speed 2, length 3 and time 1 this gives (3 - 1) / 2 = 1 second; at speed -2 and time 3 it
    // gives -3 / -2 = 1.5 seconds.
    longest = std::max(longest, (state.speed > 0 ? state.GetLength() - time : -time) / state.speed);
  }
  return longest;
}

void LayeredAnimationPlayable::StartQueued() {
  for (size_t i = 0; i < queue_.size();) {
    const QueuedState next = queue_[i];
    // An entry is due when no more time is left than its fade takes, so a fade of 0.3 begins 0.3
    // seconds before the end. When nothing plays the time is -1, and even a fade of 0 is due.
    // Entries can overtake: with 0.4 seconds left, a fade of 0.5 starts before an earlier one of
    // 0.1.
    if (next.fadeTime < GetRemainingTime()) {
      ++i;
      continue;
    }
    queue_.erase(queue_.begin() + static_cast<std::ptrdiff_t>(i));
    Crossfade(next.state, next.fadeTime);
    // The started clone now counts in the remaining time and other states may have stopped, so all
    // entries are checked again.
    i = 0;
  }
}

void LayeredAnimationPlayable::UpdateFade(StateInfo& state, float seconds) {
  const float way = state.targetWeight - state.weight;
  const float step = state.fadeSpeed * seconds;
  // Lands exactly on the target instead of passing it: from 0.95 to 1 with a step of 0.07, the
  // weight becomes 1 and the fade is over.
  if (std::abs(way) > step + 1e-6f) {
    state.weight += way > 0 ? step : -step;
    return;
  }
  state.weight = state.targetWeight;
  state.fading = false;
  state.fadeSpeed = 0;
  if (state.weight == 0) StopState(state);
}

void LayeredAnimationPlayable::Advance(float seconds, std::vector<AnimationEvent>& events) {
  if (controller_) controller_->Advance(seconds, events);
  bool cleanUp = false;
  for (StateInfo& state : states_) {
    state.endWeight = 0;
    if (!state.enabled) {
      cleanUp |= state.readyForCleanup;
      continue;
    }
    const AnimationClip* const clip = state.clip.Get();
    if (!clip) {
      StopState(state);
      continue;
    }
    const double before = state.time;
    // The time of a looping state runs on past the clip's length, so CollectEvents gets one
    // unbroken span; AddTo wraps it.
    state.time += seconds * state.speed;
    const bool loops = state.Loops();
    if (!clip->events.empty()) clip->CollectEvents(before, state.time, loops, events);
    if (state.fading) UpdateFade(state, seconds);
    // UpdateFade may have stopped the state just now, hence the second look at `enabled`. A state
    // that has faded out leaves no end pose.
    if (!loops && state.enabled && (state.speed < 0 ? state.time < 0 : state.time >= clip->length)) {
      // StopState clears both weights, so the weight is saved first and put back as `endWeight`
      // for AddTo.
      const float weight = state.weight;
      StopState(state);
      state.endWeight = weight;
    }
    cleanUp |= state.readyForCleanup;
  }
  // Runs after the loop, when states that ended in this frame no longer count as playing, so a
  // queued clone can follow in the same frame.
  if (!queue_.empty()) StartQueued();
  if (!cleanUp) return;
  for (StateInfo& state : states_) {
    // A clone that has just ended stays for one more call, as AddTo still needs its clip and time.
    // The next Advance clears `endWeight` and removes it here.
    if (state.readyForCleanup && state.endWeight == 0) Remove(state);
  }
}

void LayeredAnimationPlayable::AddTo(PoseBlend& pose, float weight, const AvatarMask* mask) const {
  if (controller_) controller_->AddTo(pose, weight, mask);
  std::vector<ClipSample> samples;
  for (const StateInfo& state : states_) {
    const float share = std::max(state.weight, state.endWeight);
    if (share <= 0 || !state.clip) continue;
    const double length = state.clip->length;
    // Wraps with floor so that backward loops work too: with a length of 2, a time of 2.5 becomes
    // 0.5 and -0.5 becomes 1.5. A clip that plays once is held at its ends, so an overshoot to
    // 2.03 shows the pose at 2.
    const double time = state.Loops() && length > 0 ? state.time - std::floor(state.time / length) * length
                                                    : std::clamp(state.time, 0.0, length);
    samples.push_back({state.clip.Get(), static_cast<float>(time), share});
  }
  // The clips are blended over the controller's pose, so at weight 1 a half gives both the same
  // share; the full weight would hide the controller on all bones that the clips move.
  if (!samples.empty()) pose.AddLayer(samples, controller_ ? weight / 2 : weight, mask);
}

}  // namespace engine
