// Skill look-ups of a player write into these records, which saves allocations. A failed look-up leaves the
// last result.
#pragma once

#include "battle/data/SkillInitiativeData.h"

namespace battle {

struct PlayerSkillRecords {
  SkillInitiativeData skillData;
  SkillInitiativeData castSkillData;
  SkillInitiativeData curAttackSkillData;
};

}  // namespace battle
