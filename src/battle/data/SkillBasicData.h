// The data of a skill that all its levels share.
#pragma once

#include "battle/data/AttackTypes.h"
#include "battle/data/TableRow.h"
#include "lockstep/states/Effects.h"

namespace battle {

struct SkillBasicData {
  int32_t skillID = 0;
  int32_t attackID = 0;
  std::string stateName;
  EncryptedInt skillMask;
  AttackType attackType = AttackType::NormalAttack;
  AttackSkillType attackSkillType = AttackSkillType::MeleeSkill;
  bool forceCast = false;
  bool cdAdjustable = false;
  std::vector<std::string> dialogueTexts;
  std::vector<AudioInfo> extraAudioInfos;

  void From(const TableRow& row);
};

}  // namespace battle
