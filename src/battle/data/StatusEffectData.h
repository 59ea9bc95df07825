// The numbers of a status effect at one level. All characters share the row.
#pragma once

#include "battle/data/CharacterEnhancement.h"
#include "battle/data/CharacterTypes.h"
#include "battle/data/StatusEffectInfos.h"

namespace battle {

// Where a status effect comes from, as scripts see it. Reset at each look-up of the row and set when the
// effect is given; a running effect has its own value in CharacterEffect::buffType.
struct BuffAssistData {
  BuffType buffType = BuffType::None;
  void Reset() { buffType = BuffType::None; }
};

struct StatusEffectData {
  std::string name;
  int32_t level = 0;
  std::string specifiedLevelBuff;
  int32_t weaponType = 0;
  LFloat time;
  LFloat logicCooldownTime;
  LFloat triggerRatio;
  EncryptedInt maxTriggerTimes;
  LFloat changeHP;
  LFloat changeXP;
  LFloat changeGold;
  LFloat changeSP;
  LFloat changeTP;
  LFloat damageCounteraction;  // size of a shield, as a part of the maximum HP
  EncryptedInt minHP;
  CharacterEnhancement enhancement;
  // HP, SP (spent on skills), TP (against flinching): `attrCon` limits for conditions, `attrAct` changes.
  LFloat attrConValueHP;
  LFloat attrConValueSP;
  LFloat attrConValueTP;
  LFloat attrActValueHP;
  LFloat attrActValueSP;
  LFloat attrActValueTP;
  int32_t creatrueID = 0;  // id of a mount; `continueTime` says how long it stays
  int32_t continueTime = 0;
  // Both lists have a value for each attribute that the effect changes. The tables don't fill them.
  std::vector<LFloat> alterCoefficients;
  std::vector<LFloat> alterMaxLimits;
  std::vector<TimeBonusBuffData> extraBuffTimeBonus;
  std::vector<std::string> extraImmnueBuffs;
  std::vector<int32_t> puppetIDs;
  std::vector<int32_t> buffDamages;
  BuffAssistData assistData;
  LFloat followTargetCoefficient;
  LFloat followRatio;
  LFloat duoAmmoCoefficient;
  bool showForEnemy = false;

  void From(const TableRow& row);
};

}  // namespace battle
