// State of a pooled player that is reset before the player is reused, see `Player::OnDespawned`.
#pragma once

#include <string>
#include <vector>

#include "engine/LifeRef.h"
#include "math/LVector3.h"

namespace battle {

using Lockstep::Math::LVector3;

class Player;
struct ProjectileFollow;
struct WeaponDoubleAttack;

// A weapon as it was when its holder called a mount.
struct SaveWeapon {
  int32_t weaponID = 0;
  int32_t ammo = 0;
};

struct PlayerLife {
  bool isInTutorial = false;
  bool movable = false;
  bool rotable = false;  // a mount turns in place while this is true
  LVector3 lastMoveDir;  // direction in which a mount runs
  int32_t weaponCount = 0;
  engine::LifeRef<Player> lastPlayer;  // a mount's rider
  std::vector<SaveWeapon> lastWeaponInfos;
  int32_t comboCount = 0;
  // Skill settings for bots, set by scripts.
  int32_t rageValue = 0;
  int32_t atkDis = 0;
  int32_t castSkillLevel = 0;
  int32_t secretAtkDis = 0;
  std::string secretBuff;
  int32_t secretBuffLevel = 0;
  int32_t useCount = 0;
  int32_t secretCd = 0;
  // Given by status effects, in the order they came.
  std::vector<const ProjectileFollow*> projectileFollowDatas;
  const ProjectileFollow* projectileFollowData = nullptr;
  const WeaponDoubleAttack* weaponDoubleAttackData = nullptr;
  bool doubleAttack = false;
  // For a monster with a player's looks: names of status effects that can't affect it.
  std::vector<std::string> immuneBuffs;
};

}  // namespace battle
