// A named variable of a state machine, stored as text. States change it on entry.
#pragma once

#include "engine/TypeBuilder.h"

namespace battle {

struct AiBehaviorVariable {
  enum class VarType : int32_t { Float = 0, Integer = 1, Boolean = 2 };

  static void Describe(engine::TypeBuilder<AiBehaviorVariable>& type);

  std::string name;
  VarType varType = VarType::Float;
  std::string value;

  bool IsBoolean() const { return varType == VarType::Boolean; }
  // 0 when the text is not a number.
  float GetFloatValue() const;
  void SetFloatValue(float number) { value = engine::ToText(number); }
  void Reset() { value = IsBoolean() ? "false" : "0"; }
};

}  // namespace battle
