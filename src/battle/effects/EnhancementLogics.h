// Parts of status effects that strengthen or weaken the fighter with the effect: all the time, in certain
// hits, or in proportion to one of the fighter's values.
#pragma once

#include "battle/effects/BaseSubLogic.h"
#include "battle/effects/LogicConditionBase.h"

namespace battle {

// Gives the fighter with the status effect bonuses in proportion to its HP, defence or attack.
class AlterAttributeLogic final : public CharacterBaseLogic {
 public:
  enum class ListenAttribute : int32_t { HP, Defence, Attack };
  enum class ValueType : int32_t { Value, Ratio };
  enum class ValueSource : int32_t { Max, Current, Changed };
  // The bonus that a TargetAttrItem sets.
  enum class Attr : int32_t {
    attackValueEnh,
    attackEnh,
    defenceValueEnh,
    defenceEnh,
    attackSpeedEnh,
    damResistEnh,
    moveSpeedEnh,
    skillCDRecEnh,
    healCoefficientEnh,
    addHPCoefficientEnh,
    recoverAmmoEnh
  };
  struct TargetAttrItem {
    static void Describe(engine::TypeBuilder<TargetAttrItem>& type);
    Attr targetAttr = Attr::attackValueEnh;
    LFloat coefficient;
    LFloat maxLimit;
    LFloat lastRaio;  // the value of `listenAttr` times `coefficient` when the bonus was last set
  };
  static void Describe(engine::TypeBuilder<AlterAttributeLogic>& type);

  LogicConditions conditions;
  std::vector<TargetAttrItem> targetAttrItems;
  ListenAttribute listenAttr = ListenAttribute::HP;
  ValueType valueType = ValueType::Value;
  ValueSource valueSource = ValueSource::Max;

  void OnStart() override;
  void OnFinish() override;
  bool OnUpdate() override;

 private:
  LFloat GetSource() const;
  LFloat GetHPSource() const;

  // Copy of `targetAttrItems` with the data table's coefficients and limits.
  std::vector<TargetAttrItem> items_;
  CharacterEnhancement enh_;
};

// Base of the next two logics: an enhancement that grows with each stack.
class BundleLogic : public CharacterBaseLogic {
 public:
  static void Describe(engine::TypeBuilder<BundleLogic>& type);
  LogicConditions conditions;
  CharacterEnhancement enhancement;

  void OnStart() override;
  void OnAccumulate(const StatusEffectData* data) override { accumulated_.Merge(BundleOf(data)); }
  void OnAccumulationDecrease(const StatusEffectData* data) override {
    accumulated_.Subtract(BundleOf(data));
  }

 protected:
  BundleLogic() = default;
  const CharacterEnhancement& BundleOf(const StatusEffectData* data) const;
  CharacterEnhancement accumulated_;  // sum over all stacks

 private:
  std::optional<CharacterEnhancement> fromData_;
};

// Enhances the fighter with the status effect while the conditions hold.
class EnhancementLogic final : public BundleLogic {
 public:
  static void Describe(engine::TypeBuilder<EnhancementLogic>& type);
  void OnStart() override;
  void OnFinish() override;
  bool OnUpdate() override;
  bool IsAvailable() const override;
  void OnAccumulate(const StatusEffectData* data) override;
  void OnAccumulationDecrease(const StatusEffectData* data) override;

 private:
  void Register();
  bool isEnhanced_ = false;
};

// Enhances single hits that the fighter with the status effect gives or takes.
class BattleEnhancementLogic final : public BundleLogic, public HitEnhancement {
 public:
  enum class TriggerType : int32_t { OnAttacking, OnDefending };
  static void Describe(engine::TypeBuilder<BattleEnhancementLogic>& type);

  TriggerType triggerType = TriggerType::OnAttacking;
  AttackFlag attackType{};
  int32_t attackSkillType = 0;  // 1 melee, 2 ranged
  AttackDetailFlag attackDetailType{};
  int32_t assistChainID = 0;

  void OnStart() override;
  void OnFinish() override;
  bool OnUpdate() override;

  bool EvaluateConditions(bool isAttacking, FightableCharacter* other, AttackType hitType,
                          AttackSkillType hitSkillType, AttackDetailFlag hitDetails) override;
  void OnAssistChainTriggered() override;
  const CharacterEnhancement& accumulatedEnhancement() const override { return accumulated_; }

 private:
  ConditionArgs conArgs_;
  bool assistChainTriggered_ = false;
};

}  // namespace battle
