/*
 * Describes the status types to the engine.
 */
#include "battle/fighters/ports/StatusHolder.h"

#include "core/FixedPointFields.h"

namespace battle {

void StatusHolder::Describe(engine::TypeBuilder<StatusHolder>& type) {
  type.Base<Component>();
}

void DescribeType(engine::TypeBuilder<CharacterEffect::DuplicateDealType>& type) {
  // This string doesn't follow the C++ class name, so renaming `CharacterEffect` leaves it
  // unchanged.
  type.Name("StatusEffect.DuplicateDealType");
}

void CharacterEffect::Describe(engine::TypeBuilder<CharacterEffect>& type) {
  using Self = CharacterEffect;
  type.Base<Component>();
  // Leaves out `effectData`, `buffType` and `accumulatedTimes`, which depend on how the effect was
  // last given.
  type.Fields<&Self::name, &Self::duration, &Self::effectType, &Self::duplicateDealType,
              &Self::maxAccumulateTimes, &Self::uselessOnInvincibleStatus>();
}

}  // namespace battle
