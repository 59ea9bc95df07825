// Parts of status effects that change the shots of the fighter with the effect: additional projectiles,
// homing, double shots.
#pragma once

#include "battle/data/ProjectileInfo.h"
#include "battle/effects/BaseSubLogic.h"
#include "battle/fighters/Player.h"

namespace battle {

// By chance, launches one more projectile in each attack of the fighter with the status effect.
class GenerateProjectailLogic final : public CharacterBaseLogic {
 public:
  static void Describe(engine::TypeBuilder<GenerateProjectailLogic>& type);
  std::vector<ProjectileInfo> projectiles;
  std::vector<std::string> selfStates;  // states in which the logic works; empty for all

  void OnStart() override {}
  void OnFinish() override {}
  bool OnUpdate() override;

 private:
  static constexpr int32_t kWaiting = -1;   // `showAttackFrame_` until an attack opens its first attack box
  static constexpr int32_t kLaunched = -2;  // `showAttackFrame_` from the launch to the end of the attack

  bool IsDue(const ProjectileInfo& info, int32_t turn);
  int32_t showAttackFrame_ = kWaiting;  // frame of the first attack box, or `kWaiting` or `kLaunched`
};

// Makes the shots of a player follow a target.
class ProjectileFollowLogic final : public CharacterBaseLogic {
 public:
  static void Describe(engine::TypeBuilder<ProjectileFollowLogic>& type);
  LFloat startTime;
  LFloat endTime;
  int32_t weaponMinAmmo = 0;
  int32_t weaponMaxAmmo = 0;
  bool readFollowRatioOfConfig = true;
  LFloat followRatio;
  bool overrideTarget = false;
  CharacterFindMode targetFindMode = CharacterFindMode::Closest;
  LFloat targetFindRadius;
  bool faceToMoveDir = true;

  void OnStart() override;
  void OnFinish() override;

 private:
  ProjectileFollow follow_;
};

// Doubles the shots of a player's weapon.
class WeaponDoubleAttackLogic final : public CharacterBaseLogic {
 public:
  static void Describe(engine::TypeBuilder<WeaponDoubleAttackLogic>& type);
  int32_t afterFrame = 0;

  void OnStart() override;
  void OnFinish() override;

 private:
  WeaponDoubleAttack doubleAttack_;
};

}  // namespace battle
