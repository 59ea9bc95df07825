// A hit that is being resolved. It may cause another one of the same window before it is over, so
// nothing of it is kept in the window's AttackInfo.
#pragma once

#include "battle/data/AttackInfo.h"

namespace battle {

struct Hit {
  const AttackInfo& info;
  FightableCharacter& attacker;
  CharacterAttackController& controller;
  LVector3 flinchDirection;  // direction in which the target is pushed; its height is 0
  LVector3 flinchCenter;     // the point to which a negative push distance pulls the target
};

}  // namespace battle
