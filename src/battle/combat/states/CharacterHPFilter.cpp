/*
 * Collects the valid fighters that match a side, a search radius and a set of HP conditions, then
 * cuts the list to `targetCount`. DoFilter tests each fighter with IsValid and hands those that
 * pass to Select, which sorts them before the cut unless `filterMode` is All.
 */
#include "battle/combat/states/CharacterHPFilter.h"

#include "battle/fighters/ports/Battlefield.h"
#include "core/ListOperations.h"
#include "core/UtilExRandom.h"

namespace battle {

void CharacterHPFilter::CompareCondition::Describe(engine::TypeBuilder<CompareCondition>& type) {
  using Self = CompareCondition;
  type.Fields<&Self::mode, &Self::value, &Self::valueAsPercentage>();
}

void CharacterHPFilter::Describe(engine::TypeBuilder<CharacterHPFilter>& type) {
  using Self = CharacterHPFilter;
  type.Fields<&Self::searchRadius, &Self::targetCount, &Self::targetType, &Self::compareConditions,
              &Self::filterMode>();
}

std::optional<CharacterHPFilter::Fighters> CharacterHPFilter::DoFilter(const engine::SceneObject& owner) {
  // The fighter found first is kept and IsValid measures from it, so use one filter for each
  // owner.
  if (!fightableCharacter_) fightableCharacter_ = owner.GetComponent<FightableCharacter>();
  if (!fightableCharacter_) return std::nullopt;
  Fighters found;
  for (const auto& fighter : Battlefield::current->GetFightableCharacters()) {
    if (fighter && IsValid(*fighter)) found.push_back(fighter.Get());
  }
  Select(found);
  return found;
}

bool CharacterHPFilter::IsValid(const FightableCharacter& character) const {
  const FightableCharacter& self = *fightableCharacter_;
  if (!character.IsValid()) return false;
  const float distance = (self.SimulatedPosition() - character.SimulatedPosition()).Length();
  // The target's body counts: at distance 6 with radius 1, a `searchRadius` of 5 still reaches it.
  if (searchRadius != 0 && distance - character.bodyRadius > searchRadius) return false;
  // Faction 0 belongs to no side: even Any leaves its fighters out, and an owner of faction 0
  // finds nobody.
  if (self.faction() == 0 || character.faction() == 0) return false;
  const TargetType side = self.faction() == character.faction() ? TargetType::Friend : TargetType::Opponent;
  // `side` is either Friend or Opponent, so the default `targetType`, None, lets nobody pass. An
  // empty list of conditions holds for everyone.
  return (targetType == TargetType::Any || targetType == side) &&
         std::ranges::all_of(compareConditions, [&](const CompareCondition& condition) {
           return CheckCompareCondition(character, condition);
         });
}

bool CharacterHPFilter::CheckCompareCondition(const FightableCharacter& character,
                                              const CompareCondition& condition) {
  auto hp = static_cast<float>(character.curHP());
  if (condition.valueAsPercentage) hp /= static_cast<float>(character.maxHP());
  switch (condition.mode) {
    case CompareMode::Equal:
      return hp == condition.value;
    case CompareMode::LessThan:
      return hp < condition.value;
    case CompareMode::GreaterThan:
      return hp > condition.value;
    case CompareMode::LessThanOrEqual:
      return hp <= condition.value;
    case CompareMode::GreaterThanOrEqual:
      return hp >= condition.value;
  }
  return false;
}

void CharacterHPFilter::Select(Fighters& all) const {
  if (targetCount <= 0 || static_cast<size_t>(targetCount) >= all.size()) return;
  // All keeps the first fighters in the battlefield's order. Min and Max go by absolute HP, even
  // if the conditions compare fractions.
  if (filterMode != FilterMode::All) {
    CommonExtern::BubbleSort(all, [&](const FightableCharacter* a, const FightableCharacter* b) {
      if (filterMode == FilterMode::Random) return UtilEx::RandomRange(0, 2);
      return (a->curHP() <= b->curHP()) == (filterMode == FilterMode::Min) ? -1 : 1;
    });
  }
  all.resize(static_cast<size_t>(targetCount));
}

}  // namespace battle
