/*
 * Turns a food answer of the server into objects from the food pool and keeps references to them
 * until they are gone. `Execute` removes the previous food, resets the points from the handler and
 * passes each valid entry with known data to `Place`. The list that `Place` fills decides
 * `IsFinished`, and `OnFoodGone` shortens it.
 */
#include "battle/stage/FoodSpawner.h"

#include "VTPackSystem/ResourceManager.h"
#include "battle/data/GameLayer.h"
#include "battle/data/ItemDataManagers.h"
#include "core/FixedPointFields.h"
#include "engine/ObjectPool.h"
#include "engine/base/Log.h"
#include "math/LMathExtension.h"

namespace battle {

using Lockstep::Math::LMathExtension;
using VTPackSystem::ResourceManager;

void FoodSpawner::Describe(engine::TypeBuilder<FoodSpawner>& type) {
  type.Base<Component>();
  type.InertFields<&FoodSpawner::defaultSpawnHeightOffset>();
}

void FoodSpawner::Execute(const RoomCommandData& cmdData, RoomCommandHandler& handler) {
  if (cmdData.commandType != RoomCommandType::SpawnFood) return;
  Release();
  points_.Reset(handler.GetTransform(), SpawnPoints::Kind::Food);
  for (const FoodSpawnInfo& info : cmdData.foodInfos) {
    if (!info.IsValid()) continue;
    const FoodData* const data = FoodDataManager::GetFoodData(info.foodID);
    if (!data) {
      engine::Log::Error("Cannot find the config for food [{0}]]", info.foodID);
    } else if (ResourceManager::isValid()) {
      Place(info, ResourceManager::Instance->GetPreloaded(data->prefab, VTPackSystem::ResourceType::Reward));
    }
  }
}

void FoodSpawner::Place(const FoodSpawnInfo& info, const engine::SceneObject* original) {
  engine::ObjectPool* const pool = engine::ObjectPool::Find(PoolKey::FOOD);
  // Takes a point only when prefab and pool exist, so that an entry that can't be spawned doesn't
  // use up a place.
  const VTTransform* const point = original && pool ? points_.Take() : nullptr;
  if (!point) return;
  const LVector3 position = point->position() + LVector3::up * defaultSpawnHeightOffset;
  engine::SceneObject* const object = pool->Spawn(original, LMathExtension::ToVector3(position),
                                                  LMathExtension::ToQuaternion(point->rotation()));
  if (!object) return;
  Food& food = object->GetOrAddComponent<Food>();
  object->SetTag(original->GetTag());
  food.transform3D()->position(position);
  food.transform3D()->rotation(point->rotation());
  // Listed before `Init`, so that an `OnFoodGone` during `Init` already finds the food.
  aliveFoods_.emplace_back(&food);
  food.Init(PartRef<FoodSource>(*this), info);
}

void FoodSpawner::Release() {
  // Empties the member first: an `OnFoodGone` from within `Release` then can't erase from the
  // vector that this loop walks.
  for (const auto& food : std::exchange(aliveFoods_, {})) {
    if (food) food->Release();
  }
}

}  // namespace battle
