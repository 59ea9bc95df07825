// Services that the stage layer provides for a room: reward drops, creature cards, weapon shops and the
// commands of the server.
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
  // Places creatures in the loaded scenes. Each row of `cards` describes one that the player owns.
  virtual void LoadCreatureCards(const engine::ScriptTable& /*cards*/, const engine::Delegate<void()>& done) {
    if (done) done();
  }
  // Returns where the weapon shop (WeaponStoreNPC) with that position id stands; null for none.
  virtual const VTTransform* FindWeaponStore(int32_t /*positionID*/) const { return nullptr; }
  virtual CommandImplementers* AddImplementers(engine::SceneObject& /*room*/) { return nullptr; }
};

}  // namespace battle
