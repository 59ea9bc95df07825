#include "lockstep/states/AiBehaviorVariable.h"

namespace battle {

void AiBehaviorVariable::Describe(engine::TypeBuilder<AiBehaviorVariable>& type) {
  using Self = AiBehaviorVariable;
  engine::Registry::Add<VarType>();
  type.Name("AiBehaviorVariable");
  type.Fields<&Self::name, &Self::varType, &Self::value>();
}

void DescribeType(engine::TypeBuilder<AiBehaviorVariable::VarType>& type) {
  using VarType = AiBehaviorVariable::VarType;
  type.Name("AiBehaviorVariable.VarType");
  type.Enumerator("Float", VarType::Float);
  type.Enumerator("Integer", VarType::Integer);
  type.Enumerator("Boolean", VarType::Boolean);
}

float AiBehaviorVariable::GetFloatValue() const {
  try {
    return engine::ParseFloat(value);
  } catch (const engine::ConversionError&) {
    return 0;
  }
}

}  // namespace battle
