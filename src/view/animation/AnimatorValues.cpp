/*
 * Writes a state's parameters to an animator and remembers them in `set_`, so that the next
 * `Enter` can reset them before it writes its own.
 */
#include "view/animation/AnimatorValues.h"

namespace battle {
namespace {

using VarType = AnimatorVariable::AnimVarType;

void Write(engine::Animator& animator, const AnimatorVariable& value) {
  const int32_t id = engine::Animator::StringToHash(value.name);
  switch (value.varType) {
    case VarType::Integer:
      return animator.SetInteger(id, value.intValue);
    case VarType::Boolean:
      return animator.SetBool(id, value.booleanOrTrigerValue);
    case VarType::Triger:
      return animator.SetTrigger(id);
    case VarType::Float:
    case VarType::BlendX:
    case VarType::BlendY:
      return animator.SetFloat(id, value.floatValue);
  }
}

void ResetValue(engine::Animator& animator, const AnimatorVariable& value) {
  const int32_t id = engine::Animator::StringToHash(value.name);
  if (value.varType == VarType::Triger) {
    animator.ResetTrigger(id);
  } else {
    animator.SetFloat(id, 0);
  }
}

}  // namespace

void AnimatorValues::Enter(engine::Animator& animator, std::span<const AnimatorVariable> values) {
  // The resets come before the new writes; the other way round, a parameter that both states use
  // would lose its new value.
  for (const AnimatorVariable& value : set_) {
    if (!value.notResetOnFinish) ResetValue(animator, value);
  }
  set_.clear();
  for (const AnimatorVariable& value : values) {
    if (value.name.empty()) continue;
    // For a trigger, this clears one that is still waiting before `Write` sets it again.
    if (value.resetOnEnter) ResetValue(animator, value);
    Write(animator, value);
    set_.push_back(value);
  }
}

}  // namespace battle
