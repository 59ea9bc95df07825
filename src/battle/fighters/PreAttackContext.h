// What an attack tells its fighter before it begins, and the target that the fighter finds for it.
#pragma once

#include "battle/data/AttackStateInfo.h"
#include "engine/LifeRef.h"

namespace battle {

class FightableCharacter;

struct PreAttackContext {
  enum class DirMode : int32_t { None, Fixed, Auto };

  DirMode dirMode = DirMode::None;
  AutoLockInfo* firstLock = nullptr;  // none when it locks nobody
  engine::LifeRef<FightableCharacter> lockedTarget;
  int32_t furyIncReqID = 0;
};

}  // namespace battle
