// When a bot uses a skill.
#pragma once

#include "battle/data/TableRow.h"

namespace battle {

struct SkillAIData {
  enum class SkillShapType : int32_t { Front, Range };
  struct DistanceInfo {
    float min = 0;
    float max = 0;
  };
  int32_t skillID = 0;
  SkillShapType shapType = SkillShapType::Front;
  bool needTarget = false;
  EncryptedFloat minDistance;
  EncryptedFloat maxDistance;
  bool checkHP = false;
  EncryptedFloat hpLessThan;
  std::vector<std::string> noBuffs;                    // not used while the bot has one of these effects
  std::vector<DistanceInfo> distanceByStrategyLevels;  // levels beyond the list use the last

  void From(const TableRow& row);
};

}  // namespace battle
