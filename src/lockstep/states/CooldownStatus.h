// The cooldowns of a player's skills, counted down in every tick.
#pragma once

#include <vector>

#include "lockstep/states/PlayerTraits.h"

namespace battle {

// What a skill's record says about its cooldown.
struct SkillCooldown {
  int32_t skillID = 0;
  int32_t skillLevel = 0;
  Lockstep::Math::LFloat cdTime;  // seconds
  bool cdAdjustable = false;      // the player's bonus shortens it
};

class CooldownStatus {
 public:
  using LFloat = Lockstep::Math::LFloat;

  struct SkillCooldownData {
    int32_t skillID;
    int32_t skillLevel;
    LFloat cdTime;  // left
    LFloat maxCDTime;
    bool cdAdjustable;

    // `player` may be none.
    void ResetCDTime(const PlayerTraits* player);
    void ClearCDTime() { cdTime = LFloat::zero; }
    void OnUpdate(const PlayerTraits* player, LFloat dt);
    bool IsCastable() const { return cdTime <= LFloat::zero; }
  };

  CooldownStatus();

  // For a new battle; the skills are set up afterwards. `player` owns this.
  void Init(const PlayerTraits* player);
  // Every skill begins a full cooldown.
  void Reset();
  // Castable at once.
  void SetupSkillCoolDownData(const SkillCooldown& skill);
  void OnFixedUpdate();

  // Without effect for a skill that was not set up.
  void OnCastSkill(int32_t skillID);
  void ClearSkillCDTime(int32_t skillID);
  void ClearAllSkillCD();
  // Null for such a one.
  SkillCooldownData* GetSkillCooldownDataBySkillID(int32_t skillID);
  const SkillCooldownData* GetSkillCooldownDataBySkillID(int32_t skillID) const;

 private:
  const PlayerTraits* player_ = nullptr;
  std::vector<SkillCooldownData> skillDatas_;
};

}  // namespace battle
