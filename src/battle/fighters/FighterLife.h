// What a fighter gathers in one life. The next one of the same pooled object begins with a new one of these.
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
  int32_t strategyLevel = 0;  // a bot's skill
  LFloat flinchFactor = LFloat::one;
  LFloat floatFactor = LFloat::one;

  bool isDead = false;
  bool isMount = false;  // ridden by a player
  bool isAttacking = false;
  bool attackBoxShow = false;
  bool isSPLocked = false;
  bool cloaking = false;   // an effect hides it
  LFloat buffChangeMove;   // -1 while it can't move
  int32_t finalValue = 0;  // rage
  InvincibleStatusMask invincibleStatusMask = InvincibleStatusMask::None;
  InvincibleStatusMask invincibleStatusMaskAlways = InvincibleStatusMask::None;
  CharacterStatusMask statusMask = CharacterStatusMask::None;
  // Set by the current state alone, so that neither it nor an effect takes what the other still needs.
  CharacterStatusMask stateStatusMask = CharacterStatusMask::None;
  AttackFlag attackFlagStatus{};
  int32_t remainPauseFrames = 0;

  // The last that this one hit, and in which state it did.
  engine::LifeRef<FightableCharacter> injuredCharacter;
  std::string attackState;
  float distanceTarget = 3;
  std::string checkStateName = "Execute";
  int32_t executeSkillID = 20;
  // The last hit taken, for dumps.
  std::string attackerName;
  LVector3 flinchDirection;
  LVector3 flinchMoveTo;
  LFloat attackFlinch;
  LFloat flinch;
  // The last hit given and taken. Listeners copy what they keep.
  FightContext lastAttackingContext;
  FightContext lastAttackedContext;

  CharacterEnhancement enhancement;           // the sum of all bundles
  CharacterEnhancement attackingEnhancement;  // until the next change of state
};

}  // namespace battle
