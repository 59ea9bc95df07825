/*
 * Runs an animator controller for one object. Advance moves the time of each layer's current state
 * and, during a fade, of the next one; when no fade is left, it starts the first transition whose
 * conditions hold. AddTo then reads the same layer data and turns it into weighted clip samples.
 * Time in a state is a count of rounds, where 1 is the state's full length, so blended clips of
 * different lengths stay in step. States are held as indexes into the controller's lists, with -1
 * for none.
 */
#include "engine/scene/animation/ControllerPlayable.h"

#include <algorithm>

namespace engine {
namespace {

using Condition = AnimatorController::Condition;
using Transition = AnimatorController::Transition;

int32_t FindName(const auto& list, std::string_view name) {
  const auto found =
      std::ranges::find(list, name, [](const auto& entry) { return std::string_view(entry.name); });
  return found == list.end() ? -1 : static_cast<int32_t>(found - list.begin());
}

bool Loops(const AnimationClip& clip) {
  return clip.isLooping || clip.wrapMode == WrapMode::Loop;
}

}  // namespace

// Calculates the FNV-1a hash.
int32_t ControllerPlayable::StringToHash(std::string_view name) {
  if (name.empty()) return 0;
  uint32_t hash = 2166136261u;
  for (const char c : name) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619u;
  return static_cast<int32_t>(hash == 0 ? 1 : hash);
}

ControllerPlayable::ControllerPlayable(AnimatorController& controller)
    : controller_(&controller), layers_(controller.layers.size()) {
  for (const auto& parameter : controller.parameters)
    parameters_.push_back({StringToHash(parameter.name), parameter.type, parameter.defaultValue});
  for (size_t i = 0; i < layers_.size(); ++i) {
    const auto& layer = controller.layers[i];
    // An unknown default name gives -1, which max raises to 0, the first state; a layer without
    // states keeps -1 and plays nothing.
    layers_[i].now.state =
        std::max(FindName(layer.states, layer.defaultState), layer.states.empty() ? -1 : 0);
  }
}

// ---- Parameters

const ControllerPlayable::Parameter* ControllerPlayable::FindParameter(int32_t id) const {
  const auto found = std::ranges::find(parameters_, id, &Parameter::id);
  return found == parameters_.end() ? nullptr : &*found;
}

double ControllerPlayable::Get(int32_t id) const {
  const Parameter* const parameter = FindParameter(id);
  return parameter ? parameter->value : 0;
}

void ControllerPlayable::Set(int32_t id, double value) {
  if (const Parameter* const parameter = FindParameter(id))
    parameters_[static_cast<size_t>(parameter - parameters_.data())].value = value;
}

bool ControllerPlayable::Holds(const Condition& condition) const {
  // A parameter that doesn't exist reads as 0, so IfNot holds for it, and so does Less with a
  // threshold above 0.
  const double value = Get(condition.parameter);
  switch (condition.comparison) {
    case AnimatorController::Comparison::If:
      return value != 0;
    case AnimatorController::Comparison::IfNot:
      return value == 0;
    case AnimatorController::Comparison::Greater:
      return value > condition.threshold;
    case AnimatorController::Comparison::Less:
      return value < condition.threshold;
    case AnimatorController::Comparison::Equals:
      return value == condition.threshold;
    case AnimatorController::Comparison::NotEqual:
      return value != condition.threshold;
  }
  return false;
}

// ---- States

const ControllerPlayable::State* ControllerPlayable::FindState(size_t layer, const Running& running) const {
  const auto& states = controller_->layers[layer].states;
  const auto index = static_cast<size_t>(running.state);
  return running.state >= 0 && index < states.size() ? &states[index] : nullptr;
}

// Returns the layer and the state's index in it, or -1 for both. Any negative `layer` searches all
// layers, from the first one on.
std::pair<int32_t, int32_t> ControllerPlayable::Locate(std::string_view state, int32_t layer) const {
  if (controller_) {
    for (int32_t i = 0; i < std::ssize(layers_); ++i) {
      if (layer >= 0 && layer != i) continue;
      const int32_t index = FindName(controller_->layers[static_cast<size_t>(i)].states, state);
      if (index >= 0) return {i, index};
    }
  }
  return {-1, -1};
}

bool ControllerPlayable::Play(std::string_view state, int32_t layer, std::optional<float> normalizedTime) {
  const auto [place, index] = Locate(state, layer);
  if (place < 0) return false;
  Layer& at = layers_[static_cast<size_t>(place)];
  at.next = {};
  // While B fades in over A, `now` is still A, so playing B without a time starts it again at 0.
  if (at.now.state != index || normalizedTime) at.now = {index, normalizedTime.value_or(0)};
  return true;
}

bool ControllerPlayable::CrossFade(std::string_view state, float part, int32_t layer) {
  const auto [place, index] = Locate(state, layer);
  if (place < 0) return false;
  const auto at = static_cast<size_t>(place);
  const State* const now = FindState(at, layers_[at].now);
  // With `part` 0.25 and a current state of 2 seconds, the fade takes 0.5 seconds. Without a
  // current state the length is 0, and FadeTo switches at once.
  FadeTo(layers_[at], index, now ? part * LengthOf(*now) : 0);
  return true;
}

bool ControllerPlayable::IsPlaying(std::string_view state, int32_t layer) const {
  const auto [place, index] = Locate(state, layer);
  if (place < 0) return false;
  const Layer& at = layers_[static_cast<size_t>(place)];
  return at.now.state == index || at.next.state == index;
}

// `next` is set only together with a `fadeLength` above 0, which GetSamples relies on when it
// divides by it. A fade that starts during another replaces `next` and leaves `now` as it was.
void ControllerPlayable::FadeTo(Layer& layer, int32_t state, float seconds) {
  if (seconds > 0) {
    layer.next = {state, 0};
    layer.fadeTime = 0;
    layer.fadeLength = seconds;
  } else {
    layer.now = {state, 0};
    layer.next = {};
  }
}

std::vector<float> ControllerPlayable::WeighMotions(const State& state) const {
  const auto& motions = state.motions;
  if (motions.size() < 2) return std::vector<float>(motions.size(), 1);
  const Vector2 at{static_cast<float>(Get(state.blendX)), static_cast<float>(Get(state.blendY))};
  // A motion's weight is 1 when the parameters, `at`, equal its `place`. It falls towards the `place` of
  // every other motion, and is 0 there.
  std::vector<float> weights;
  float total = 0;
  for (const auto& motion : motions) {
    // With motions at (0,0) and (1,0) and `at` (0.25,0), the first gets 1 - 0.25 = 0.75 and the
    // second 1 - 0.75 = 0.25.
    float weight = 1;
    for (const auto& other : motions) {
      const Vector2 line = other.place - motion.place;
      // The motion itself, and others at the same place, have no distance to divide by and are
      // passed over.
      if (line.SquaredLength() > 0)
        weight = std::min(weight, 1 - (at - motion.place).Dot(line) / line.SquaredLength());
    }
    total += weights.emplace_back(std::max(weight, 0.0f));
  }
  // If each weight was cut to 0, the motions share equally, so the sum is still 1.
  for (float& weight : weights) weight = total > 0 ? weight / total : 1 / static_cast<float>(weights.size());
  return weights;
}

float ControllerPlayable::LengthOf(const State& state) const {
  const std::vector<float> weights = WeighMotions(state);
  float length = 0;
  for (size_t i = 0; i < weights.size(); ++i) {
    // A motion without a clip keeps its weight but adds no length: at 0.5 beside a 2 second clip
    // at 0.5, the state lasts 1 second.
    if (state.motions[i].clip) length += weights[i] * state.motions[i].clip->length;
  }
  return length;
}

// ---- Time

void ControllerPlayable::Advance(float seconds, std::vector<AnimationEvent>& events) {
  if (!controller_ || controller_->layers.size() < layers_.size()) return;
  for (size_t i = 0; i < layers_.size(); ++i) {
    Layer& layer = layers_[i];
    Advance(i, layer.now, seconds, events);
    if (layer.next.state >= 0) {
      Advance(i, layer.next, seconds, events);
      layer.fadeTime += seconds;
      // Clearing `next` here lets a transition start in this same step; while a fade goes on, none
      // does.
      if (layer.fadeTime >= layer.fadeLength) layer.now = std::exchange(layer.next, {});
    }
    if (layer.next.state < 0) StartTransition(i);
  }
}

void ControllerPlayable::Advance(size_t layer, Running& running, float seconds,
                                 std::vector<AnimationEvent>& events) const {
  const State* const state = FindState(layer, running);
  if (!state) return;
  const float length = LengthOf(*state);
  const double before = running.round;
  // A state without clips counts as played once after a single step.
  running.round += length > 0 ? seconds * state->speed / length : 1;
  // Events come from every motion with a clip, even one whose weight is 0.
  for (const auto& motion : state->motions) {
    const AnimationClip* const clip = motion.clip.Get();
    if (clip && !clip->events.empty())
      clip->CollectEvents(before * clip->length, running.round * clip->length, Loops(*clip), events);
  }
}

void ControllerPlayable::StartTransition(size_t index) {
  Layer& layer = layers_[index];
  const auto& asset = controller_->layers[index];
  const State* const now = FindState(index, layer.now);
  // List order is priority: the first transition that passes each check is taken, at most one per
  // call.
  for (const Transition& transition : asset.transitions) {
    if (!transition.from.empty() && (!now || transition.from != now->name)) continue;
    // A negative exit time means no wait. Rounds aren't wrapped, so an exit time of 0.75 is also
    // met at round 1.1 of a looping state.
    if (transition.exitTime >= 0 && layer.now.round < transition.exitTime) continue;
    const int32_t target = FindName(asset.states, transition.to);
    // A transition that may start from any state doesn't start from its own target state.
    if (target < 0 || (transition.from.empty() && target == layer.now.state)) continue;
    if (!std::ranges::all_of(transition.conditions, [&](const Condition& c) { return Holds(c); })) continue;
    // Triggers are reset only once a transition is taken, so one that fails a check leaves them
    // set for others.
    for (const Condition& condition : transition.conditions) {
      const Parameter* const parameter = FindParameter(StringToHash(condition.parameter));
      if (parameter && parameter->type == AnimatorController::ParameterType::Trigger) Set(parameter->id, 0);
    }
    FadeTo(layer, target, transition.duration);
    return;
  }
}

// ---- Poses

void ControllerPlayable::AddTo(PoseBlend& pose, float weight, const AvatarMask* mask) const {
  for (size_t i = 0; i < layers_.size(); ++i) {
    const std::vector<ClipSample> samples = GetSamples(i);
    // GetSamples returns nothing when the controller is null, so `controller_` can be used below
    // this line.
    if (samples.empty()) continue;
    const auto& layer = controller_->layers[i];
    // The lowest layer has no other layer below it, so its own weight isn't used.
    pose.AddLayer(samples, i == 0 ? weight : weight * layer.weight, layer.mask ? layer.mask.Get() : mask);
  }
}

std::vector<ClipSample> ControllerPlayable::GetSamples(size_t index) const {
  std::vector<ClipSample> samples;
  if (!controller_ || controller_->layers.size() < layers_.size()) return samples;
  const Layer& layer = layers_[index];
  // At 0.1 seconds of a 0.4 second fade this is 0.25, so `now` weighs 0.75 and `next` 0.25.
  const float faded = layer.next.state < 0 ? 0 : Clamp01(layer.fadeTime / layer.fadeLength);
  if (const State* const state = FindState(index, layer.now))
    Collect(*state, layer.now.round, 1 - faded, samples);
  if (const State* const state = FindState(index, layer.next))
    Collect(*state, layer.next.round, faded, samples);
  return samples;
}

void ControllerPlayable::Collect(const State& state, double round, float weight,
                                 std::vector<ClipSample>& samples) const {
  const std::vector<float> weights = WeighMotions(state);
  for (size_t i = 0; i < weights.size(); ++i) {
    const AnimationClip* const clip = state.motions[i].clip.Get();
    if (!clip || weights[i] * weight <= 0) continue;
    // A looping clip at round 2.25 shows its part 0.25; other clips stay on their last frame after
    // round 1.
    const double part = Loops(*clip) ? round - std::floor(round) : std::clamp(round, 0.0, 1.0);
    samples.push_back({clip, static_cast<float>(part * clip->length), weights[i] * weight});
  }
}

}  // namespace engine
