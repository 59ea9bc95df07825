// Unused: skill cooldowns for scripts, counted down in the engine's fixed steps. Battles count the cooldowns
// of their skills themselves.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "engine/World.h"

namespace launcher {

class CDTimeManager {
 public:
  struct SkillCDTime {
    int32_t skillID;
    float cdTime;  // seconds left
  };

  // Adds a cooldown; a skill may have several at once.
  void SetSkillCDTime(int32_t skillID, float seconds) { skillCDTimeList.push_back({skillID, seconds}); }
  bool IsSkillCDTimeOver(int32_t skillID) const { return Find(skillID) == skillCDTimeList.end(); }
  // Seconds left of the skill's cooldown; 0 without one. If it has several, the one added first counts.
  float GetSkillLeftCDTime(int32_t skillID) const {
    const auto found = Find(skillID);
    return found == skillCDTimeList.end() ? 0 : found->cdTime;
  }
  // Call once in each fixed step of the engine.
  void Update() {
    const float step = engine::Service<engine::World>().GetTime().fixedDelta;
    std::erase_if(skillCDTimeList, [&](SkillCDTime& skill) {
      if (skill.cdTime >= 0) skill.cdTime -= step;
      return skill.cdTime < 0;
    });
  }

 private:
  std::vector<SkillCDTime>::const_iterator Find(int32_t skillID) const {
    return std::ranges::find(skillCDTimeList, skillID, &SkillCDTime::skillID);
  }
  std::vector<SkillCDTime> skillCDTimeList;
};

}  // namespace launcher
