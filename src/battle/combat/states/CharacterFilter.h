// Selects fighters around an owner by designers' conditions: side, status effects, distance, HP. Distances
// are between simulated positions.
#pragma once

#include "battle/fighters/FactionManager.h"

namespace battle {

enum class FactionEnum : int32_t { None, PlayerA, PlayerB, PlayerC, PlayerD, PlayerE, Monster = 100 };
enum class SortMode : int32_t { None, Random, Min, Max };

class CharacterBaseFilter {
 public:
  using Fighters = FactionManager::Fighters;
  static void Describe(engine::TypeBuilder<CharacterBaseFilter>& type);
  virtual ~CharacterBaseFilter() = default;

  bool enable = false;
  // Removes fighters that fail; the others keep their order.
  virtual void DoFilter(const FightableCharacter& self, Fighters& list) const = 0;
};

class FactionFilter final : public CharacterBaseFilter {
 public:
  static void Describe(engine::TypeBuilder<FactionFilter>& type);
  FactionEnum faction = FactionEnum::None;
  void DoFilter(const FightableCharacter& self, Fighters& list) const override;
};

class TargetTypeFilter final : public CharacterBaseFilter {
 public:
  enum class TargetType : int32_t { Any, Friend, Opponent, Self };
  static void Describe(engine::TypeBuilder<TargetTypeFilter>& type);
  TargetType targetType = TargetType::Any;
  void DoFilter(const FightableCharacter& self, Fighters& list) const override;
};

class StatusFilter final : public CharacterBaseFilter {
 public:
  enum class FilterMode : int32_t { Any, All };
  static void Describe(engine::TypeBuilder<StatusFilter>& type);
  std::vector<std::string> buffs;
  FilterMode filterMode = FilterMode::Any;
  void DoFilter(const FightableCharacter& self, Fighters& list) const override;
};

class RangeFilter : public CharacterBaseFilter {
 public:
  static void Describe(engine::TypeBuilder<RangeFilter>& type);
  bool useToSort = false;
  double minValue = 0;
  double maxValue = 0;
  bool enableMin = false;
  bool enableMax = false;

  virtual double GetRangeValue(const FightableCharacter& self, const FightableCharacter& target) const = 0;
  bool IsValueOutOfRange(double value) const {
    return (enableMin && value < minValue) || (enableMax && value > maxValue);
  }
  void DoFilter(const FightableCharacter& self, Fighters& list) const override;
  // Sorts until the first `targetCount` places are final.
  void Sort(const FightableCharacter& self, Fighters& list, SortMode sortMode, uint32_t targetCount) const;
};

class DistanceFilter final : public RangeFilter {
 public:
  static void Describe(engine::TypeBuilder<DistanceFilter>& type);
  double GetRangeValue(const FightableCharacter& self, const FightableCharacter& target) const override;
};

class HPFilter final : public RangeFilter {
 public:
  static void Describe(engine::TypeBuilder<HPFilter>& type);
  bool valueAsPercentage = true;  // compares HP as a fraction of the maximum, from 0 to 1
  double GetRangeValue(const FightableCharacter& self, const FightableCharacter& target) const override;
};

class CharacterFilter {
 public:
  enum class FilterCombinMode : int32_t { All, Any };
  using Fighters = FactionManager::Fighters;
  static void Describe(engine::TypeBuilder<CharacterFilter>& type);

  // `factionFilter` and `targetTypeFilter` must always pass; of the other filters all or any, as `combinMode`
  // says.
  FactionFilter factionFilter;
  TargetTypeFilter targetTypeFilter;
  StatusFilter statusFilter;
  DistanceFilter distanceFilter;
  HPFilter hPFilter;
  FilterCombinMode combinMode = FilterCombinMode::All;
  SortMode sortMode = SortMode::None;
  uint32_t targetCount = 0;  // 0 for no limit

  // The filter whose value decides the order; may be null.
  const RangeFilter* sortFilter() const;
  void sortFilter(const RangeFilter* filter);

  // Null when `owner` is no fighter. The next call reuses the list.
  const Fighters* DoFilter(const engine::SceneObject& owner);

 private:
  void Combine(const FightableCharacter& self);
  void Order(const FightableCharacter& self);

  engine::Ref<FightableCharacter> fightableCharacter_;
  Fighters characters_;
  // Reused to avoid allocations.
  Fighters passed_;
  Fighters united_;
};

}  // namespace battle
