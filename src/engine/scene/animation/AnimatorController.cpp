/*
 * Describes the parts of an animator controller to the type registry and lists the clips it uses.
 * The parts form a tree: layers hold states and transitions, states hold motions, and transitions
 * hold conditions. Each outer type adds the ones nested in it, so registering AnimatorController
 * brings in the whole tree.
 */
#include "engine/scene/animation/AnimatorController.h"

#include <algorithm>

namespace engine {

void DescribeType(TypeBuilder<AnimatorController::ParameterType>& type) {
  type.Name("Engine.AnimatorParameterType");
}

void DescribeType(TypeBuilder<AnimatorController::Comparison>& type) {
  type.Name("Engine.AnimatorComparison");
}

void AnimatorController::Parameter::Describe(TypeBuilder<Parameter>& type) {
  using Self = Parameter;
  Registry::Add<ParameterType>();
  type.Name("Engine.AnimatorParameter").Fields<&Self::name, &Self::type, &Self::defaultValue>();
}

void AnimatorController::Motion::Describe(TypeBuilder<Motion>& type) {
  // Adds no type for `clip`, since AnimatorController::Describe already adds AnimationClip.
  type.Name("Engine.AnimatorMotion").Fields<&Motion::clip, &Motion::place>();
}

void AnimatorController::State::Describe(TypeBuilder<State>& type) {
  using Self = State;
  Registry::Add<Motion>();
  // The nested types get full names of their own here, so the registered name doesn't show that
  // State belongs to AnimatorController.
  type.Name("Engine.AnimatorState")
      .Fields<&Self::name, &Self::speed, &Self::motions, &Self::blendX, &Self::blendY>();
}

void AnimatorController::Condition::Describe(TypeBuilder<Condition>& type) {
  using Self = Condition;
  Registry::Add<Comparison>();
  type.Name("Engine.AnimatorCondition").Fields<&Self::parameter, &Self::comparison, &Self::threshold>();
}

void AnimatorController::Transition::Describe(TypeBuilder<Transition>& type) {
  using Self = Transition;
  Registry::Add<Condition>();
  type.Name("Engine.AnimatorTransition")
      .Fields<&Self::from, &Self::to, &Self::duration, &Self::exitTime, &Self::conditions>();
}

void AnimatorController::Layer::Describe(TypeBuilder<Layer>& type) {
  using Self = Layer;
  AddTypes<State, Transition>();
  type.Name("Engine.AnimatorLayer")
      .Fields<&Self::name, &Self::weight, &Self::mask, &Self::defaultState, &Self::states,
              &Self::transitions>();
}

void AnimatorController::Describe(TypeBuilder<AnimatorController>& type) {
  using Self = AnimatorController;
  AddTypes<AnimationClip, AvatarMask, Parameter, Layer>();
  type.In("Engine").Base<Object>();
  type.Fields<&Self::name, &Self::parameters, &Self::layers>();
  // Has a getter alone, as the list is put together anew at each call.
  type.Properties<&Self::name>().Property("animationClips", &Self::GetClips);
}

std::vector<AnimationClip*> AnimatorController::GetClips() const {
  std::vector<AnimationClip*> clips;
  for (const Layer& layer : layers) {
    for (const State& state : layer.states) {
      for (const Motion& motion : state.motions) {
        // Skips motions without a clip and clips already listed. Motions with the clips A, none,
        // B, A give A, B. The search is linear, and the list keeps the order of first use.
        if (motion.clip && std::ranges::find(clips, motion.clip.Get()) == clips.end())
          clips.push_back(motion.clip.Get());
      }
    }
  }
  return clips;
}

}  // namespace engine
