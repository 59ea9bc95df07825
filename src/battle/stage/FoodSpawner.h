// Spawns the food that the server chose for a place of the stage, and tracks it until all of it is gone.
#pragma once

#include "battle/pickups/Food.h"
#include "battle/stage/RoomCommandHandler.h"
#include "battle/stage/SpawnPoints.h"

namespace battle {

class FoodSpawner final : public engine::Component, public FoodSource, public IRoomCommandImplementer {
 public:
  static void Describe(engine::TypeBuilder<FoodSpawner>& type);

  LFloat defaultSpawnHeightOffset = LFloat::FromRaw(1000);

  void Execute(const RoomCommandData& cmdData, RoomCommandHandler& handler) override;
  // Does nothing: food that is already placed stays.
  void Stop() override {}
  bool IsFinished() const override { return aliveFoods_.empty(); }
  void Destroy() override { Release(); }
  void OnFoodGone(Food& food) override { std::erase(aliveFoods_, &food); }

  void OnDestroyed() override { Release(); }

 private:
  void Release();
  void Place(const FoodSpawnInfo& info, const engine::SceneObject* original);

  std::vector<engine::Ref<Food>> aliveFoods_;
  SpawnPoints points_;
};

}  // namespace battle
