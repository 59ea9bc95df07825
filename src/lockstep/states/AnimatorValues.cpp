/*
 * Writes a state's parameters to the animator and keeps copies of them, so that the next `Enter`
 * can set them back to 0.
 */
#include "lockstep/states/AnimatorValues.h"

#include "engine/scene/animation/Animator.h"

namespace battle {
namespace {

using VarType = AnimatorVariable::AnimVarType;

int32_t IdOf(const AnimatorVariable& variable) {
  return engine::Animator::StringToHash(variable.name);
}

double ValueOf(const AnimatorVariable& variable) {
  switch (variable.varType) {
    case VarType::Integer:
      return variable.intValue;
    case VarType::Boolean:
      return variable.booleanOrTrigerValue;
    case VarType::Triger:
      // A trigger is fired whatever `booleanOrTrigerValue` says.
      return 1;
    case VarType::Float:
    case VarType::BlendX:
    case VarType::BlendY:
      return variable.floatValue;
  }
  return 0;
}

}  // namespace

void AnimatorValues::Enter(std::span<const AnimatorVariable> values, const Write& write) {
  // Resets come before the new values: a parameter that both states set would otherwise end at 0.
  for (const AnimatorVariable& variable : set_) {
    if (!variable.notResetOnFinish) write(IdOf(variable), 0);
  }
  set_.clear();
  for (const AnimatorVariable& variable : values) {
    if (variable.name.empty()) continue;
    write(IdOf(variable), ValueOf(variable));
    set_.push_back(variable);
  }
}

}  // namespace battle
