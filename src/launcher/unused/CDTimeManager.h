// Unused: the skills of a battle keep their own cooldowns.
// Skill cooldowns for scripts, counted in the engine's fixed time.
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
  // The skill's first cooldown; 0 without one.
  float GetSkillLeftCDTime(int32_t skillID) const {
    const auto found = Find(skillID);
    return found == skillCDTimeList.end() ? 0 : found->cdTime;
  }
  // Call once in each fixed step of the engine.
  void Update() {
    const float step = engine::World::Get().GetTime().fixedDelta;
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
