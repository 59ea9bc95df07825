// The actions of a looping attack in one pass of its loop.
#pragma once

#include "battle/data/ProjectileInfo.h"

namespace battle {

struct StateLoopInfo {
  static void Describe(engine::TypeBuilder<StateLoopInfo>& type);
  int32_t stateLoopedTimes = 0;  // number of the loop pass that this describes
  std::vector<StateFX> stateFXs;
  std::vector<AudioInfo> audioInfos;
  std::vector<AttackInfo> attackInfos;
  std::vector<BatchProjectileInfo> batchProjectiles;
};

}  // namespace battle
