// Parts of status effects that change a fighter's HP, SP (spent on skills), TP (protects from flinching),
// experience or gold, once or at intervals.
#pragma once

#include "battle/data/StatusEffectData.h"
#include "battle/effects/BaseSubLogic.h"

namespace battle {

// Base of the logics in this file: decides when a change is due, and its amount for all stacks together.
class ChangeValueLogic : public CharacterBaseLogic {
 public:
  enum class Option : int32_t { ChangeByInterval, ChangeOnce };
  static void Describe(engine::TypeBuilder<ChangeValueLogic>& type);

  LFloat value;
  bool valueAsPercentage = true;  // `value` is a fraction of another value, such as the maximum HP
  Option option = Option::ChangeByInterval;
  LFloat interval;             // seconds
  LFloat delay;                // seconds before the first change
  bool changeByFrame = false;  // `interval` and `delay` count frames of the fighter's animation

  bool doneable() const override { return true; }
  void OnStart() override;
  void OnFinish() override {}
  bool OnUpdate() override;
  void OnAccumulate(const StatusEffectData* data) override { accumulatedValue += ValueOf(data); }
  void OnAccumulationDecrease(const StatusEffectData* data) override { accumulatedValue -= ValueOf(data); }

 protected:
  ChangeValueLogic() = default;
  virtual LFloat FromData(const StatusEffectData& data) const = 0;
  virtual LFloat InitialTicker() const { return LFloat::zero; }
  virtual void Change() = 0;
  // The amount of one change: `accumulatedValue`, or that fraction of `base`.
  int32_t GetAmount(int32_t base) const;

  LFloat accumulatedValue;  // sum over all stacks

 private:
  LFloat ValueOf(const StatusEffectData* data) const;

  std::optional<LFloat> fromData_;  // last number read from the data table, replaces `value`; effect levels
                                    // without a table row keep it
  LFloat ticker_;
  bool isStarted_ = false;
};

// Base of value changes that can end when the fighter is damaged, and that play a visual effect each time.
class StoppableValueLogic : public ChangeValueLogic {
 public:
  static void Describe(engine::TypeBuilder<StoppableValueLogic>& type);
  bool stopOnDamaged = false;
  BaseFX triggerFX;

  void OnStart() override;
  void OnFinish() override;
  bool OnUpdate() override { return !isStoped_ && ChangeValueLogic::OnUpdate(); }

 protected:
  StoppableValueLogic() = default;
  void PlayTriggerFX();

 private:
  void OnDamaged(const FightContext&) { isStoped_ = true; }
  bool isStoped_ = false;
};

// Changes the HP of the fighter with the status effect.
class ChangeHPLogic final : public StoppableValueLogic {
 public:
  enum class CalcBy : int32_t { MaxHP, CurrentHP, MakerAttack };
  static void Describe(engine::TypeBuilder<ChangeHPLogic>& type);
  CalcBy calcBy = CalcBy::MaxHP;
  int32_t minRemainingHP = 0;

  void OnStart() override;

 protected:
  LFloat FromData(const StatusEffectData& data) const override { return data.changeHP; }
  void Change() override;

 private:
  int32_t makerAtt_ = 0;
};

// Changes the SP, spent on skills, of the fighter with the status effect.
class ChangeSPLogic final : public ChangeValueLogic {
 public:
  enum class CalcBy : int32_t { MaxSP, CurrentSP };
  static void Describe(engine::TypeBuilder<ChangeSPLogic>& type);
  CalcBy calcBy = CalcBy::MaxSP;
  int32_t minRemainingSP = 0;

 protected:
  LFloat FromData(const StatusEffectData& data) const override { return data.changeSP; }
  void Change() override;
};

// Changes the TP of the fighter with the status effect. TP above 0 protects from flinching at normal attacks.
class ChangeTPLogic final : public ChangeValueLogic {
 public:
  enum class CalcBy : int32_t { MaxTP, CurrentTP };
  static void Describe(engine::TypeBuilder<ChangeTPLogic>& type);
  CalcBy calcBy = CalcBy::MaxTP;
  int32_t minRemainingTP = 0;

 protected:
  LFloat FromData(const StatusEffectData& data) const override { return data.changeTP; }
  // The timer starts at 1 instead of 0, so that the first change comes earlier.
  LFloat InitialTicker() const override { return LFloat::one; }
  void Change() override;
};

// Changes the experience of the player with the status effect; does nothing for other fighters. Scripts keep
// the value: this logic sends them an event.
class ChangeXPLogic final : public StoppableValueLogic {
 public:
  static void Describe(engine::TypeBuilder<ChangeXPLogic>& type) {
    type.In("StatusEffectNameSpace").Base<StoppableValueLogic>();
  }

 protected:
  LFloat FromData(const StatusEffectData& data) const override { return data.changeXP; }
  void Change() override;
};

// Changes the gold of a player with the status effect. Scripts keep the value: this sends them an event.
class ChangeGoldLogic final : public StoppableValueLogic {
 public:
  static void Describe(engine::TypeBuilder<ChangeGoldLogic>& type) {
    type.In("StatusEffectNameSpace").Base<StoppableValueLogic>();
  }

 protected:
  LFloat FromData(const StatusEffectData& data) const override { return data.changeGold; }
  void Change() override;
};

}  // namespace battle
