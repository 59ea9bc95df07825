// A passive skill at one level: status effects that its owner always has.
#pragma once

#include "battle/data/TableRow.h"

namespace battle {

struct SkillPassiveData {
  struct EffectInfo {
    std::string effectName;
    int32_t level = 0;
    // "EffectName" or "EffectName~Level".
    bool From(const std::string& element, int32_t defaultLevel);
  };
  int32_t skillID = 0;
  int32_t level = 0;
  std::vector<EffectInfo> statusEffects;

  void From(const TableRow& row);
};

}  // namespace battle
