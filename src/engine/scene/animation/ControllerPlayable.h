// State of an animator controller for one object: parameter values, and the playing states of each layer.
#pragma once

#include <optional>

#include "engine/scene/animation/AnimatorController.h"
#include "engine/scene/animation/PoseBlend.h"

namespace engine {

class ControllerPlayable {
 public:
  // Returns the id of a parameter or state, which is a hash of its name. Only the empty name has the id 0.
  static int32_t StringToHash(std::string_view name);

  explicit ControllerPlayable(AnimatorController& controller);
  AnimatorController* GetController() const { return controller_.Get(); }

  // Unknown ids read as 0 and can't be set.
  double Get(int32_t id) const;
  void Set(int32_t id, double value);
  double Get(std::string_view name) const { return Get(StringToHash(name)); }
  void Set(std::string_view name, double value) { Set(StringToHash(name), value); }

  // Plays `state` on `layer`, or if that is -1 on the first layer that has the state. Without
  // `normalizedTime`, a state that is already playing goes on. Returns false when there is no such state.
  bool Play(std::string_view state, int32_t layer = -1, std::optional<float> normalizedTime = {});
  // `part` is the duration of the transition, relative to the length of the current state.
  bool CrossFade(std::string_view state, float part, int32_t layer = -1);
  bool IsPlaying(std::string_view state, int32_t layer = 0) const;

  void Advance(float seconds, std::vector<AnimationEvent>& events);

  // Adds the controller's layers to `pose`, on top of the layers that it has already.
  void AddTo(PoseBlend& pose, float weight, const AvatarMask* mask) const;
  // The clips that a layer shows now; their weights add up to 1.
  std::vector<ClipSample> GetSamples(size_t layer) const;

 private:
  using State = AnimatorController::State;
  struct Parameter {
    int32_t id;
    AnimatorController::ParameterType type;
    double value;
  };
  struct Running {
    int32_t state = -1;
    double round = 0;
  };
  struct Layer {
    Running now;
    Running next;
    float fadeTime = 0;
    float fadeLength = 0;
  };

  const Parameter* FindParameter(int32_t id) const;
  const State* FindState(size_t layer, const Running& running) const;
  std::pair<int32_t, int32_t> Locate(std::string_view state, int32_t layer) const;
  // Returns the weights of the state's motions, which add up to 1 (see AnimatorController::Motion).
  std::vector<float> WeighMotions(const State& state) const;
  float LengthOf(const State& state) const;
  void Advance(size_t layer, Running& running, float seconds, std::vector<AnimationEvent>& events) const;
  void StartTransition(size_t layer);
  void FadeTo(Layer& layer, int32_t state, float seconds);
  bool Holds(const AnimatorController::Condition& condition) const;
  void Collect(const State& state, double round, float weight, std::vector<ClipSample>& samples) const;

  Ref<AnimatorController> controller_;
  std::vector<Parameter> parameters_;
  std::vector<Layer> layers_;
};

}  // namespace engine
