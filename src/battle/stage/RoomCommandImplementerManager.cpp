/*
 * Turns server answers into spawners under one root object and clears them away once they have
 * finished. AssignImplementer checks an answer's load, gets a spawner, runs it and files it under
 * its command type; DoUpdate later takes it out, tells its handler and puts food spawners back
 * into the pool. AcceptUnasked is a separate check that spawns nothing, and its counts per sender
 * last until the next DoUpdate. OnCreated has to come first, as no spawner is made without the
 * root.
 */
#include "battle/stage/RoomCommandImplementerManager.h"

#include "battle/room/Room.h"
#include "battle/stage/FoodSpawner.h"
#include "battle/stage/MonsterSpawner.h"
#include "battle/stage/events/StageRandomEffect.h"
#include "engine/World.h"
#include "engine/base/Log.h"

namespace battle {

constexpr int32_t kFoodSpawners = 200;
// The highest number of objects that one server answer may spawn; a monster counts as several. Several
// answers to requests have no limit together, so that a late boss still appears.
constexpr size_t kMaxArenaLoad = 1000;

void RoomCommandImplementerManager::Describe(engine::TypeBuilder<RoomCommandImplementerManager>& type) {
  type.Base<CommandImplementers>();
}

void RoomCommandImplementerManager::OnCreated() {
  Instance = this;
  implementerRoot_ = GetTransform().Find(ROOT_NAME);
  if (!implementerRoot_) {
    implementerRoot_ =
        &engine::Service<engine::World>().CreateObject(ROOT_NAME, &GetTransform()).GetTransform();
  }
  for (int32_t number = 0; number < kFoodSpawners; ++number) {
    foodSpawners_.emplace_back(&MakeFoodSpawner(number));
  }
  foodSpawnerCount_ = kFoodSpawners;
}

void RoomCommandImplementerManager::OnDestroyed() {
  // Another manager may have taken over Instance by now, and its entry must stay.
  if (Instance == this) Instance = nullptr;
}

FoodSpawner& RoomCommandImplementerManager::MakeFoodSpawner(int32_t number) {
  engine::SceneObject& object = engine::Service<engine::World>().CreateObject(
      "Implementer_" + std::to_string(number), implementerRoot_.Get());
  object.SetActive(false);
  return object.AddComponent<FoodSpawner>();
}

template <class T>
RoomCommandImplementerManager::Implementer RoomCommandImplementerManager::CreateNew(
    const std::string& handlerID) {
  engine::SceneObject& object =
      engine::Service<engine::World>().CreateObject("Implementer_" + handlerID, implementerRoot_.Get());
  return Implementer(object.AddComponent<T>());
}

RoomCommandImplementerManager::Running RoomCommandImplementerManager::CreateImplementer(
    int32_t commandType, const std::string& handlerID) {
  if (!implementerRoot_) return {};
  // The last member stays empty for spawners made on demand, which keeps DoUpdate from putting
  // them into the food pool.
  if (commandType == RoomCommandType::SpawnMonster) return {CreateNew<MonsterSpawner>(handlerID), {}, {}};
  if (commandType == RoomCommandType::SpawnRandomEffect) {
    return {CreateNew<StageRandomEffectSpawner>(handlerID), {}, {}};
  }
  if (commandType != RoomCommandType::SpawnFood) return {};
  // OnCreated used the numbers 0 to 199, so the first extra spawner is Implementer_201. It joins
  // the pool when it ends, which lets the pool grow beyond 200.
  if (foodSpawners_.empty()) foodSpawners_.emplace_back(&MakeFoodSpawner(++foodSpawnerCount_));
  const engine::Ref<FoodSpawner> spawner = foodSpawners_.back();
  foodSpawners_.pop_back();
  spawner->GetSceneObject().SetActive(true);
  return {Implementer(*spawner), {}, spawner};
}

bool RoomCommandImplementerManager::AcceptUnasked(const RoomCommandData& cmdData, int32_t sender) {
  const size_t load = cmdData.GetArenaLoad();
  const size_t inArena = Room::current ? Room::current->GetUnaskedLoad() : 0;
  size_t& inTick = unaskedInTick_[sender];
  // Adds the larger of both counts, not their sum. With 400 in the arena, 300 from this sender and
  // a load of 600, the result is exactly 1000 and passes; a load of 601 is refused and leaves the
  // sender's count at 300.
  if (load + std::max(inArena, inTick) > kMaxArenaLoad) {
    engine::Log::Error("The arena is too full for the unasked answer for [{0}]", cmdData.handlerID);
    return false;
  }
  inTick += load;
  return true;
}

RoomCommandImplementerManager::Implementer RoomCommandImplementerManager::AssignImplementer(
    const RoomCommandData& cmdData, RoomCommandHandler& handler) {
  if (cmdData.GetArenaLoad() > kMaxArenaLoad) {
    engine::Log::Error("The answer for [{0}] brings too much into the arena", cmdData.handlerID);
    return {};
  }
  Running running = CreateImplementer(cmdData.commandType, cmdData.handlerID);
  if (!running.implementer) return {};
  running.handler = &handler;
  // Runs before the spawner is listed, so one that finishes within Execute is still returned to
  // the caller and goes in a later DoUpdate.
  running.implementer.Get()->Execute(cmdData, handler);
  auto list =
      std::ranges::find(implementers_, cmdData.commandType, &decltype(implementers_)::value_type::first);
  if (list == implementers_.end()) list = implementers_.insert(list, {cmdData.commandType, {}});
  list->second.push_back(running);
  return running.implementer;
}

void RoomCommandImplementerManager::DoUpdate() {
  unaskedInTick_.clear();
  for (auto& [type, list] : implementers_) {
    for (size_t i = 0; i < list.size();) {
      if (list[i].implementer && !list[i].implementer.Get()->IsFinished()) {
        ++i;
        continue;
      }
      // A copy, as erasing destroys the entry. The index then stays, because the next entry moves
      // up: if B of A, B, C has ended, index 1 holds C.
      const Running ended = list[i];
      list.erase(list.begin() + static_cast<std::ptrdiff_t>(i));
      if (ended.handler) ended.handler->Forget(ended.implementer);
      if (ended.implementer) ended.implementer.Get()->Destroy();
      if (!ended.pooled) continue;
      ended.pooled->GetSceneObject().SetActive(false);
      foodSpawners_.push_back(ended.pooled);
    }
  }
}

}  // namespace battle
