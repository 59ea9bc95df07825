// A named variable of a state machine. States change it when they are entered; its value is kept as text.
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
  // 0 for a text that is no number.
  float GetFloatValue() const;
  void SetFloatValue(float number) { value = engine::ToText(number); }
  void Reset() { value = IsBoolean() ? "false" : "0"; }
};

}  // namespace battle
