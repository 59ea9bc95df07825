// Parts of status effects that give further effects: to those whom the fighter with the effect hits, or again
// and again to that fighter. One part makes other effects last longer.
#pragma once

#include "battle/effects/BaseSubLogic.h"
#include "battle/effects/LogicCondition.h"

namespace battle {

// By chance, gives further status effects to those whom the fighter with this effect hits.
class AttackAddOnEffects final : public CharacterBaseLogic {
 public:
  enum class Option : int32_t { RandomEffect, AllEffects };
  static void Describe(engine::TypeBuilder<AttackAddOnEffects>& type);
  LogicCondition condition;
  AttackType attackType = AttackType::NormalAttack;
  LFloat triggerRatio;
  Option option = Option::RandomEffect;
  std::vector<std::string> addOnEffects;

  void OnStart() override;
  void OnFinish() override;
  bool IsAvailable() const override;

 private:
  void OnAttacking(const FightContext& context);
  std::optional<LFloat> ratioFromData_;
};

// Gives the fighter with this status effect another one again and again, each time after a countdown.
class BuffTimerLogic final : public CharacterBaseLogic {
 public:
  static void Describe(engine::TypeBuilder<BuffTimerLogic>& type);
  LFloat time;  // seconds before each effect
  std::string effectName;
  int32_t effectLevel = 1;
  int32_t interval = 0;   // how many times the effect is given
  bool contains = false;  // true: the next countdown begins when the given effect is over

  void OnStart() override;
  void OnFinish() override;
  bool OnUpdate() override;

 private:
  LFloat timeBy_;    // seconds left of the countdown
  LFloat timeHold_;  // seconds that the next countdown still waits for the end of the given effect
  int32_t intervalCopy_ = 0;
  const StatusEffectData* addedData_ = nullptr;
};

// Makes other status effects of the same fighter last longer.
class ExtraBuffTimeBonusLogic final : public CharacterBaseLogic {
 public:
  // `TimeBonusBuffData` with a type description, so that designers can set it in templates.
  struct TimeBonus : TimeBonusBuffData {
    static void Describe(engine::TypeBuilder<TimeBonus>& type);
  };
  static void Describe(engine::TypeBuilder<ExtraBuffTimeBonusLogic>& type);
  std::vector<TimeBonus> extraBuffTimeBonus;

  void OnStart() override;
  void OnFinish() override;
  void OnAccumulate(const StatusEffectData* data) override { Add(data, LFloat::one); }
  void OnAccumulationDecrease(const StatusEffectData* data) override { Add(data, -LFloat::one); }

 private:
  using Bonuses = std::vector<TimeBonusBuffData>;
  Bonuses BonusesOf(const StatusEffectData* data) const;
  void Add(const StatusEffectData* data, LFloat sign);
  Bonuses initTimeBonus_;  // duration bonuses by effect name, each the sum over all stacks
};

}  // namespace battle
