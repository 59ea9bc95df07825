/*
 * Registers the pass number of a looping attack and that pass's actions with the engine's type
 * description.
 */
#include "battle/data/StateLoopInfo.h"

namespace battle {

void StateLoopInfo::Describe(engine::TypeBuilder<StateLoopInfo>& type) {
  using Self = StateLoopInfo;
  type.Fields<&Self::stateLoopedTimes, &Self::stateFXs, &Self::audioInfos, &Self::attackInfos,
              &Self::batchProjectiles>();
}

}  // namespace battle
