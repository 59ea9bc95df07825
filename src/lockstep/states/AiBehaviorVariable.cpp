/*
 * Registers the variable's fields and reads its text as a number; text that can't be converted
 * counts as 0 instead of throwing.
 */
#include "lockstep/states/AiBehaviorVariable.h"

namespace battle {

void AiBehaviorVariable::Describe(engine::TypeBuilder<AiBehaviorVariable>& type) {
  using Self = AiBehaviorVariable;
  engine::Registry::Add<VarType>();
  type.Fields<&Self::name, &Self::varType, &Self::value>();
}

float AiBehaviorVariable::GetFloatValue() const {
  try {
    return engine::ParseFloat(value);
  } catch (const engine::ConversionError&) {
    return 0;
  }
}

}  // namespace battle
