// What a room asks of the stage around it: what drops, whom it shows, who carries out the server's commands.
#pragma once

#include "battle/room/ports/StageParts.h"
#include "engine/base/Port.h"

namespace battle {

struct RoomRewardData;

class StageServices : public engine::Port<StageServices> {
 public:
  virtual ~StageServices() = default;

  // For this device's player alone.
  virtual void DropRewards(const RoomRewardData& /*data*/, engine::Vector3 /*position*/) {}
  // The creatures that a player has, shown in the loaded scenes.
  virtual void LoadCreatureCards(const engine::ScriptTable& /*cards*/, const engine::Delegate<void()>& done) {
    if (done) done();
  }
  // Where the weapon store with that position id stands; null for none.
  virtual const VTTransform* FindWeaponStore(int32_t /*positionID*/) const { return nullptr; }
  virtual CommandImplementers* AddImplementers(engine::SceneObject& /*room*/) { return nullptr; }
};

}  // namespace battle
