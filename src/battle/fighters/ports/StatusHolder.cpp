#include "battle/fighters/ports/StatusHolder.h"

#include "core/FixedPointFields.h"

namespace battle {

void DescribeType(engine::TypeBuilder<StatusEffectType>& type) {
  type.Name("StatusEffectType").Enumerator("Buff", StatusEffectType::Buff);
  type.Enumerator("Debuff", StatusEffectType::Debuff);
}

void DescribeType(engine::TypeBuilder<CharacterEffect::DuplicateDealType>& type) {
  using D = CharacterEffect::DuplicateDealType;
  type.Name("StatusEffect.DuplicateDealType").Enumerator("Discard", D::Discard);
  type.Enumerator("ResetDuration", D::ResetDuration).Enumerator("AddDuration", D::AddDuration);
  type.Enumerator("Restart", D::Restart).Enumerator("Accumulate", D::Accumulate);
}

void CharacterEffect::Describe(engine::TypeBuilder<CharacterEffect>& type) {
  using Self = CharacterEffect;
  type.Name("CharacterEffect").Base<Component>();
  type.Fields<&Self::name, &Self::duration, &Self::effectType, &Self::duplicateDealType,
              &Self::maxAccumulateTimes, &Self::uselessOnInvincibleStatus>();
}

}  // namespace battle
