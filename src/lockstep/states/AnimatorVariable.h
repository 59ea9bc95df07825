// An animator parameter that a state sets while it is active. The animation layer applies it.
#pragma once

#include "engine/TypeBuilder.h"

namespace battle {

struct AnimatorVariable {
  enum class AnimVarType : int32_t { Float, Integer, Boolean, Triger, BlendX, BlendY };

  static void Describe(engine::TypeBuilder<AnimatorVariable>& type);

  std::string name;
  AnimVarType varType = AnimVarType::Float;
  bool booleanOrTrigerValue = false;
  int32_t intValue = 0;
  float floatValue = 0;
  bool notResetOnFinish = false;
  bool resetOnEnter = false;
};

inline void DescribeType(engine::TypeBuilder<AnimatorVariable::AnimVarType>& type) {
  type.Name("AnimVarType");
}

}  // namespace battle
