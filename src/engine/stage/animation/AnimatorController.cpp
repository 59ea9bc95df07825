/*
 * Describes the controller's tree of plain data: parameters and layers at the top, states and
 * transitions in each layer, motions in states and conditions in transitions. Each Describe first
 * adds the nested types that its own fields need, so adding the controller brings in the whole
 * tree. The one computed member is the list of clips, gathered from the motions.
 */
#include "engine/stage/animation/AnimatorController.h"

#include <algorithm>

namespace engine {

// An enum can't have a static Describe, so a free function does it. The strings are separate from
// the C++ names: renaming an enumerator here leaves the described name as it was.
void DescribeType(TypeBuilder<AnimatorController::ParameterType>& type) {
  using T = AnimatorController::ParameterType;
  type.Name("Engine.AnimatorParameterType").Enumerator("Float", T::Float).Enumerator("Int", T::Int);
  type.Enumerator("Bool", T::Bool).Enumerator("Trigger", T::Trigger);
}

void DescribeType(TypeBuilder<AnimatorController::Comparison>& type) {
  using T = AnimatorController::Comparison;
  type.Name("Engine.AnimatorComparison").Enumerator("If", T::If).Enumerator("IfNot", T::IfNot);
  type.Enumerator("Greater", T::Greater).Enumerator("Less", T::Less);
  type.Enumerator("Equals", T::Equals).Enumerator("NotEqual", T::NotEqual);
}

void AnimatorController::Parameter::Describe(TypeBuilder<Parameter>& type) {
  Registry::Add<ParameterType>();
  type.Name("Engine.AnimatorParameter").Field("name", &Parameter::name).Field("type", &Parameter::type);
  type.Field("defaultValue", &Parameter::defaultValue);
}

void AnimatorController::Motion::Describe(TypeBuilder<Motion>& type) {
  type.Name("Engine.AnimatorMotion").Field("clip", &Motion::clip).Field("place", &Motion::place);
}

void AnimatorController::State::Describe(TypeBuilder<State>& type) {
  Registry::Add<Motion>();
  type.Name("Engine.AnimatorState").Field("name", &State::name).Field("speed", &State::speed);
  type.Field("motions", &State::motions).Field("blendX", &State::blendX).Field("blendY", &State::blendY);
}

void AnimatorController::Condition::Describe(TypeBuilder<Condition>& type) {
  Registry::Add<Comparison>();
  type.Name("Engine.AnimatorCondition").Field("parameter", &Condition::parameter);
  type.Field("comparison", &Condition::comparison).Field("threshold", &Condition::threshold);
}

void AnimatorController::Transition::Describe(TypeBuilder<Transition>& type) {
  Registry::Add<Condition>();
  type.Name("Engine.AnimatorTransition").Field("from", &Transition::from).Field("to", &Transition::to);
  type.Field("duration", &Transition::duration).Field("exitTime", &Transition::exitTime);
  type.Field("conditions", &Transition::conditions);
}

void AnimatorController::Layer::Describe(TypeBuilder<Layer>& type) {
  Registry::Add<State>();
  Registry::Add<Transition>();
  type.Name("Engine.AnimatorLayer").Field("name", &Layer::name).Field("weight", &Layer::weight);
  type.Field("mask", &Layer::mask).Field("defaultState", &Layer::defaultState);
  type.Field("states", &Layer::states).Field("transitions", &Layer::transitions);
}

void AnimatorController::Describe(TypeBuilder<AnimatorController>& type) {
  using Self = AnimatorController;
  // Motion has a field for a clip but doesn't add the clip's type; that happens here.
  Registry::Add<AnimationClip>();
  Registry::Add<AvatarMask>();
  Registry::Add<Parameter>();
  Registry::Add<Layer>();
  type.Name("Engine.AnimatorController").Base<Object>();
  type.Field("name", &Self::name).Field("parameters", &Self::parameters).Field("layers", &Self::layers);
  type.Property("name", &Self::name).Property("animationClips", &Self::GetClips);
}

// Goes through layers, states and motions in their order and lists each clip once, where it is
// first met: motions with the clips A, B, A give A, B. The pointers don't own the clips, and the
// list is built anew at each call.
std::vector<AnimationClip*> AnimatorController::GetClips() const {
  std::vector<AnimationClip*> clips;
  for (const Layer& layer : layers) {
    for (const State& state : layer.states) {
      for (const Motion& motion : state.motions) {
        // A motion may have no clip; it is left out, so the result holds no null.
        if (motion.clip && std::ranges::find(clips, motion.clip.Get()) == clips.end())
          clips.push_back(motion.clip.Get());
      }
    }
  }
  return clips;
}

}  // namespace engine
