// An action that heals or hurts, or changes SP (spent on skills) or TP (protects from flinching).
#pragma once

#include "battle/effects/Attributes.h"
#include "battle/effects/LogicActionBase.h"

namespace battle {

class ChangeAttrAction final : public LogicActionBase {
 public:
  // The value that a ratio is taken of.
  enum class ValueSource : int32_t { Current, Max, Damage, ActualDamage, AttackerAttack, MakerAttack };
  // Replaces the amount while the target has the effect `buffName`.
  struct BuffCorrection {
    static void Describe(engine::TypeBuilder<BuffCorrection>& type);
    std::string buffName;
    int32_t maxAccumulatedTimes = 0;
    LFloat correctedValue;  // amount for each stack of `buffName`
  };
  static void Describe(engine::TypeBuilder<ChangeAttrAction>& type);

  AttrName attrName = AttrName::HP;
  AttrValueType valueType = AttrValueType::Ratio;
  ValueSource valueSource = ValueSource::Current;
  bool accumulated = false;
  LFloat value;
  BaseFX triggerFX;
  bool useBuffCorrection = false;
  std::vector<BuffCorrection> specifiedBuffs;

 protected:
  void Init(FightableCharacter& character) override;
  void Execute(FightableCharacter& character, const ActionArgs& args) override;

 private:
  LFloat GetValue(const FightableCharacter& character) const;
  int32_t GetSource(const FightableCharacter& character, const ActionArgs& args) const;
  int32_t ChangeHP(FightableCharacter& character, int32_t amount) const;

  std::optional<LFloat> fromData_;
};

}  // namespace battle
