// State of a pooled fighter that is reset before the fighter is reused, see `FightableCharacter::Renew`.
#pragma once

#include "battle/data/CharacterEnhancement.h"
#include "battle/data/FightContext.h"
#include "engine/LifeRef.h"
#include "math/LVector3.h"

namespace battle {

using Lockstep::Math::LFloat;
using Lockstep::Math::LVector3;

struct FighterLife {
  int32_t crit = 0;
  LFloat critResist;
  LFloat cdTimeBonus;
  LFloat skillCDRecBonus;
  int32_t strategyLevel = 0;  // how well a bot plays
  LFloat flinchFactor = LFloat::one;
  LFloat floatFactor = LFloat::one;

  bool isDead = false;
  bool isMount = false;  // the fighter is ridden by a player
  bool isAttacking = false;
  bool attackBoxShow = false;
  bool isSPLocked = false;
  bool cloaking = false;   // the fighter is hidden by a status effect
  LFloat buffChangeMove;   // added to a speed factor of 1; -1 stops the fighter
  int32_t finalValue = 0;  // the fighter's rage
  InvincibleStatusMask invincibleStatusMask = InvincibleStatusMask::None;
  InvincibleStatusMask invincibleStatusMaskAlways = InvincibleStatusMask::None;
  CharacterStatusMask statusMask = CharacterStatusMask::None;
  // Flags set by the fighter's current state. They are separate from `statusMask`, so that states and status
  // effects don't clear each other's flags.
  CharacterStatusMask stateStatusMask = CharacterStatusMask::None;
  AttackFlag attackFlagStatus{};
  int32_t remainPauseFrames = 0;

  // The fighter that this one hit last, and this one's state at that hit.
  engine::LifeRef<FightableCharacter> injuredCharacter;
  std::string attackState;
  float distanceTarget = 3;
  std::string checkStateName = "Execute";
  int32_t executeSkillID = 20;
  // The last hit taken, for the state dumps that clients compare.
  std::string attackerName;
  LVector3 flinchDirection;
  LVector3 flinchMoveTo;
  LFloat attackFlinch;
  LFloat flinch;
  // The last hit given and taken. The next hit overwrites them, so listeners copy what they keep.
  FightContext lastAttackingContext;
  FightContext lastAttackedContext;

  CharacterEnhancement enhancement;           // the sum of all registered enhancements
  CharacterEnhancement attackingEnhancement;  // for attacks; reset when the fighter enters another state
};

}  // namespace battle
