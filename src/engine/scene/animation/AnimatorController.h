// How an animator goes from one animation to the next: states with clips, and the conditions on its
// parameters that lead from state to state. Shared by all that use it.
#pragma once

#include "engine/scene/animation/AnimationClip.h"
#include "engine/scene/animation/AvatarMask.h"

namespace engine {

class AnimatorController final : public Object {
 public:
  enum class ParameterType : int32_t { Float, Int, Bool, Trigger };
  enum class Comparison : int32_t { If, IfNot, Greater, Less, Equals, NotEqual };

  struct Parameter {
    static void Describe(TypeBuilder<Parameter>& type);
    std::string name;
    ParameterType type = ParameterType::Float;
    float defaultValue = 0;
  };
  // One of several clips that a state mixes. The parameters that the state names in `blendX` and `blendY`
  // give a point. The nearer the clip's `place` is to that point, the higher the clip's weight.
  struct Motion {
    static void Describe(TypeBuilder<Motion>& type);
    Ref<AnimationClip> clip;
    Vector2 place;
  };
  struct State {
    static void Describe(TypeBuilder<State>& type);
    std::string name;
    float speed = 1;
    std::vector<Motion> motions;
    std::string blendX;  // name of the parameter to compare with `place.x` of the motions, to weigh them
    std::string blendY;  // name of the parameter to compare with `place.y`
  };
  struct Condition {
    static void Describe(TypeBuilder<Condition>& type);
    std::string parameter;
    Comparison comparison = Comparison::If;
    float threshold = 0;
  };
  struct Transition {
    static void Describe(TypeBuilder<Transition>& type);
    std::string from;  // name of the state that the transition leaves; empty for any state
    std::string to;
    float duration = 0.25f;  // seconds
    float exitTime = -1;     // how often the state's clip must have played, such as 0.5; below 0 for no limit
    std::vector<Condition> conditions;
  };
  struct Layer {
    static void Describe(TypeBuilder<Layer>& type);
    std::string name;
    float weight = 1;
    Ref<AvatarMask> mask;
    std::string defaultState;  // name of the first state; if empty, the first in the list
    std::vector<State> states;
    std::vector<Transition> transitions;
  };

  static void Describe(TypeBuilder<AnimatorController>& type);

  // All clips in the order of layers and states, each once.
  std::vector<AnimationClip*> GetClips() const;

  std::string name;
  std::vector<Parameter> parameters;
  std::vector<Layer> layers;
};

void DescribeType(TypeBuilder<AnimatorController::ParameterType>& type);
void DescribeType(TypeBuilder<AnimatorController::Comparison>& type);

}  // namespace engine
