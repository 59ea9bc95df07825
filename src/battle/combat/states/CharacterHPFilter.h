// Picks fighters around an owner by side and HP.
#pragma once

#include "battle/fighters/FactionManager.h"

namespace battle {

class CharacterHPFilter {
 public:
  enum class TargetType : int32_t { None, Friend, Opponent, Any };
  enum class FilterMode : int32_t { All, Random, Min, Max };  // which fighters to keep if there are too many
  enum class CompareMode : int32_t { Equal, LessThan, GreaterThan, LessThanOrEqual, GreaterThanOrEqual };
  struct CompareCondition {
    static void Describe(engine::TypeBuilder<CompareCondition>& type);
    CompareMode mode = CompareMode::Equal;
    float value = 0;
    bool valueAsPercentage = false;  // compares HP as a fraction of the maximum, from 0 to 1
  };
  using Fighters = FactionManager::Fighters;
  static void Describe(engine::TypeBuilder<CharacterHPFilter>& type);

  float searchRadius = 0;   // 0 for no limit
  int32_t targetCount = 0;  // 0 for no limit
  TargetType targetType = TargetType::None;
  std::vector<CompareCondition> compareConditions;  // all conditions must hold
  FilterMode filterMode = FilterMode::All;

  // Empty when `owner` is no fighter.
  std::optional<Fighters> DoFilter(const engine::SceneObject& owner);

 private:
  bool IsValid(const FightableCharacter& character) const;
  static bool CheckCompareCondition(const FightableCharacter& character, const CompareCondition& condition);
  void Select(Fighters& all) const;

  engine::Ref<FightableCharacter> fightableCharacter_;
};

}  // namespace battle
