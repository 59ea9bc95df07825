// Data that an attack passes to the attacking fighter before the attack begins. The fighter sets
// `lockedTarget`.
#pragma once

#include "battle/data/AttackStateInfo.h"
#include "engine/LifeRef.h"

namespace battle {

class FightableCharacter;

struct PreAttackContext {
  enum class DirMode : int32_t { None, Fixed, Auto };

  DirMode dirMode = DirMode::None;
  AutoLockInfo* firstLock = nullptr;  // null for attacks without lock-on
  engine::LifeRef<FightableCharacter> lockedTarget;
  int32_t furyIncReqID = 0;
};

}  // namespace battle
