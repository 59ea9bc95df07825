/*
 * Narrows the battlefield's valid fighters down to a list of targets. CharacterFilter::DoFilter
 * gathers them, applies the faction and side conditions, lets Combine join the status, distance
 * and HP conditions, and orders and cuts the list if it's too long. Disabled filters are skipped.
 */
#include "battle/combat/states/CharacterFilter.h"

#include "battle/fighters/ports/Battlefield.h"
#include "core/ListOperations.h"
#include "core/UtilExRandom.h"

namespace battle {
namespace {

template <class Keeps>
void Keep(FactionManager::Fighters& list, Keeps keeps) {
  std::erase_if(list, [&](const FightableCharacter* fighter) { return !keeps(*fighter); });
}

}  // namespace

void CharacterBaseFilter::Describe(engine::TypeBuilder<CharacterBaseFilter>& type) {
  type.Fields<&CharacterBaseFilter::enable>();
}

void FactionFilter::Describe(engine::TypeBuilder<FactionFilter>& type) {
  type.Base<CharacterBaseFilter>().Fields<&FactionFilter::faction>();
}

void TargetTypeFilter::Describe(engine::TypeBuilder<TargetTypeFilter>& type) {
  type.Base<CharacterBaseFilter>();
  type.Fields<&TargetTypeFilter::targetType>();
}

void StatusFilter::Describe(engine::TypeBuilder<StatusFilter>& type) {
  type.Base<CharacterBaseFilter>().Fields<&StatusFilter::buffs, &StatusFilter::filterMode>();
}

void RangeFilter::Describe(engine::TypeBuilder<RangeFilter>& type) {
  using Self = RangeFilter;
  type.Base<CharacterBaseFilter>()
      .Fields<&Self::useToSort, &Self::minValue, &Self::maxValue, &Self::enableMin, &Self::enableMax>();
}

void DistanceFilter::Describe(engine::TypeBuilder<DistanceFilter>& type) {
  type.Base<RangeFilter>();
}

void HPFilter::Describe(engine::TypeBuilder<HPFilter>& type) {
  type.Base<RangeFilter>().Fields<&HPFilter::valueAsPercentage>();
}

void CharacterFilter::Describe(engine::TypeBuilder<CharacterFilter>& type) {
  using Self = CharacterFilter;
  type.Fields<&Self::factionFilter, &Self::targetTypeFilter, &Self::statusFilter, &Self::distanceFilter,
              &Self::hPFilter, &Self::combinMode, &Self::sortMode, &Self::targetCount>();
}

// ---- Single conditions

void FactionFilter::DoFilter(const FightableCharacter&, Fighters& list) const {
  Keep(list, [&](const auto& fighter) { return fighter.faction() == static_cast<int32_t>(faction); });
}

void TargetTypeFilter::DoFilter(const FightableCharacter& self, Fighters& list) const {
  if (targetType == TargetType::Any) return;
  Keep(list, [&](const auto& fighter) {
    if (targetType == TargetType::Self) return &fighter == &self;
    // Compares two booleans: a fighter of the owner's faction passes for Friend, one of another
    // faction for Opponent. The owner counts as its own friend.
    return (fighter.faction() == self.faction()) == (targetType == TargetType::Friend);
  });
}

void StatusFilter::DoFilter(const FightableCharacter&, Fighters& list) const {
  // Without this an empty `buffs` would keep everybody under All but nobody under Any, as `all_of`
  // is true and `any_of` false for no elements.
  if (buffs.empty()) return;
  Keep(list, [&](const auto& fighter) {
    const auto has = [&](const std::string& buff) { return fighter.ContainsStatusEffect(buff); };
    return filterMode == FilterMode::All ? std::ranges::all_of(buffs, has) : std::ranges::any_of(buffs, has);
  });
}

void RangeFilter::DoFilter(const FightableCharacter& self, Fighters& list) const {
  Keep(list, [&](const auto& fighter) { return !IsValueOutOfRange(GetRangeValue(self, fighter)); });
}

void RangeFilter::Sort(const FightableCharacter& self, Fighters& list, SortMode mode, uint32_t count) const {
  if (mode == SortMode::None) return;
  const auto compare = [&](const FightableCharacter* a, const FightableCharacter* b) {
    if (mode == SortMode::Random) return UtilEx::RandomRange(0, 2);
    const bool upToB = GetRangeValue(self, *a) <= GetRangeValue(self, *b);
    // With values 3 and 5 for `a` and `b`, Min gives -1 and Max gives 1; with 5 and 3 it's the
    // reverse.
    return upToB == (mode == SortMode::Min) ? -1 : 1;
  };
  CommonExtern::BubbleSort(list, compare, static_cast<int32_t>(count));
}

double DistanceFilter::GetRangeValue(const FightableCharacter& self, const FightableCharacter& target) const {
  const float distance = (self.SimulatedPosition() - target.SimulatedPosition()).Length();
  // Measures to the edge of the target's body: at distance 5 with radius 1 the value is 4. Inside
  // the body it's 0, not negative.
  return std::max(0.0f, distance - target.bodyRadius);
}

double HPFilter::GetRangeValue(const FightableCharacter&, const FightableCharacter& target) const {
  const double hp = target.curHP();
  // The division is done in double: 50 of 200 HP gives 0.25, so the limits must be fractions as
  // well.
  return valueAsPercentage ? hp / target.maxHP() : hp;
}

// ---- The whole filter

const RangeFilter* CharacterFilter::sortFilter() const {
  // Distance wins if both filters are marked. `enable` plays no part here, so a filter that
  // removes nobody can still decide the order.
  if (distanceFilter.useToSort) return &distanceFilter;
  return hPFilter.useToSort ? &hPFilter : nullptr;
}

void CharacterFilter::sortFilter(const RangeFilter* filter) {
  distanceFilter.useToSort = filter == &distanceFilter;
  hPFilter.useToSort = filter == &hPFilter;
}

const CharacterFilter::Fighters* CharacterFilter::DoFilter(const engine::SceneObject& owner) {
  // Once found, the fighter is kept and `owner` is no longer consulted, so use one CharacterFilter
  // for each owner.
  if (!fightableCharacter_) fightableCharacter_ = owner.GetComponent<FightableCharacter>();
  if (!fightableCharacter_) return nullptr;
  const FightableCharacter& self = *fightableCharacter_;
  characters_.clear();
  for (const auto& fighter : Battlefield::current->GetFightableCharacters()) {
    if (fighter && fighter->IsValid()) characters_.push_back(fighter.Get());
  }
  if (factionFilter.enable) factionFilter.DoFilter(self, characters_);
  if (targetTypeFilter.enable) targetTypeFilter.DoFilter(self, characters_);
  Combine(self);
  // The order decides who survives the cut, so it comes first. Without a cut there's no sorting
  // either: three fighters with a `targetCount` of 3 or 0 stay as the filters left them.
  if (targetCount != 0 && targetCount < characters_.size()) {
    Order(self);
    characters_.resize(targetCount);
  }
  return &characters_;
}

// With All, each enabled filter narrows `characters_` in turn. With Any, each starts from the same
// full list, and `united_` gathers whoever passed at least one, without duplicates and grouped by
// the filter that first let them in.
void CharacterFilter::Combine(const FightableCharacter& self) {
  united_.clear();
  bool any = false;
  for (const CharacterBaseFilter* const filter : {static_cast<const CharacterBaseFilter*>(&statusFilter),
                                                  static_cast<const CharacterBaseFilter*>(&distanceFilter),
                                                  static_cast<const CharacterBaseFilter*>(&hPFilter)}) {
    if (!filter->enable) continue;
    if (combinMode == FilterCombinMode::All) {
      filter->DoFilter(self, characters_);
      continue;
    }
    any = true;
    passed_ = characters_;
    filter->DoFilter(self, passed_);
    for (FightableCharacter* const fighter : passed_) {
      if (std::ranges::find(united_, fighter) == united_.end()) united_.push_back(fighter);
    }
  }
  // `any` is set only if a filter ran in Any mode. Otherwise `united_` is empty, and swapping it
  // in would lose the whole list.
  if (any) characters_.swap(united_);
}

// With None, or with no filter marked for Min or Max, the list stays as it is and the cut keeps
// its first fighters.
void CharacterFilter::Order(const FightableCharacter& self) {
  if (sortMode == SortMode::Random) {
    const auto last = static_cast<int32_t>(characters_.size()) - 1;
    for (FightableCharacter*& fighter : characters_) {
      const int32_t other = UtilEx::RandomRange(0, last);
      std::swap(fighter, characters_[static_cast<size_t>(other)]);
    }
  } else if (const RangeFilter* const filter = sortFilter()) {
    filter->Sort(self, characters_, sortMode, targetCount);
  }
}

}  // namespace battle
