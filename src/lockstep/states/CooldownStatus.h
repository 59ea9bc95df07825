// Cooldowns of a player's skills, reduced in every tick.
#pragma once

#include <vector>

#include "lockstep/states/PlayerTraits.h"

namespace battle {

// Cooldown settings from a skill's data.
struct SkillCooldown {
  int32_t skillID = 0;
  int32_t skillLevel = 0;
  Lockstep::Math::LFloat cdTime;  // seconds
  bool cdAdjustable = false;      // the player's `cdTimeBonus` shortens the cooldown
};

class CooldownStatus {
 public:
  using LFloat = Lockstep::Math::LFloat;

  struct SkillCooldownData {
    int32_t skillID;
    int32_t skillLevel;
    LFloat cdTime;  // seconds left
    LFloat maxCDTime;
    bool cdAdjustable;

    // `player` may be null.
    void ResetCDTime(const PlayerTraits* player);
    void ClearCDTime() { cdTime = LFloat::zero; }
    void OnUpdate(const PlayerTraits* player, LFloat dt);
    bool IsCastable() const { return cdTime <= LFloat::zero; }
  };

  CooldownStatus();

  // Call for a new battle, then set up the skills. `player` owns this object.
  void Init(const PlayerTraits* player);
  // Starts the full cooldown of every skill.
  void Reset();
  // Adds a skill that can be cast at once.
  void SetupSkillCoolDownData(const SkillCooldown& skill);
  void OnFixedUpdate();

  // Does nothing for a skill that was not set up.
  void OnCastSkill(int32_t skillID);
  void ClearSkillCDTime(int32_t skillID);
  void ClearAllSkillCD();
  // Null for a skill that was not set up.
  SkillCooldownData* GetSkillCooldownDataBySkillID(int32_t skillID);
  const SkillCooldownData* GetSkillCooldownDataBySkillID(int32_t skillID) const;

 private:
  const PlayerTraits* player_ = nullptr;
  std::vector<SkillCooldownData> skillDatas_;
};

}  // namespace battle
