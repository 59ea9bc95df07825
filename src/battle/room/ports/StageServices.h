// What a room needs from the stage layer: reward drops, creature cards, weapon stores and the commands of the
// server.
#pragma once

#include "battle/room/ports/StageParts.h"
#include "engine/base/Provided.h"

namespace battle {

struct RoomRewardData;

class StageServices {
 public:
  static inline engine::Provided<StageServices> current;

  virtual ~StageServices() = default;

  // Drops rewards that only this device's player sees.
  virtual void DropRewards(const RoomRewardData& /*data*/, engine::Vector3 /*position*/) {}
  // Shows the player's creatures in the loaded scenes.
  virtual void LoadCreatureCards(const engine::ScriptTable& /*cards*/, const engine::Delegate<void()>& done) {
    if (done) done();
  }
  // The weapon store with that position id; null for none.
  virtual const VTTransform* FindWeaponStore(int32_t /*positionID*/) const { return nullptr; }
  virtual CommandImplementers* AddImplementers(engine::SceneObject& /*room*/) { return nullptr; }
};

}  // namespace battle
