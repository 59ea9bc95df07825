/*
 * Spawns the monsters of a server answer from the pool and keeps the counts that tell when the
 * wave is over. `Execute` clears the last wave, then sends each entry through `Spawn`, which looks
 * up data and prefab, and `Place`, which sets up the object. Entries that fail count as dead at
 * once, and later deaths arrive through `OnMonsterDead`. The wave is finished when the death count
 * reaches the number of entries and no monster is left in the list.
 */
#include "battle/stage/MonsterSpawner.h"

#include "VTPackSystem/ResourceManager.h"
#include "battle/actors/Monster.h"
#include "battle/actors/MonsterPlayer.h"
#include "battle/data/GameLayer.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/fighters/ports/Battlefield.h"
#include "collision/VTPhysicsManager.h"
#include "core/FixedPointFields.h"
#include "core/MessengerEvents.h"
#include "engine/ObjectPool.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "lockstep/loop/StepGuard.h"
#include "math/LMathExtension.h"

namespace battle {

using Lockstep::Math::LMathExtension;
using VTPackSystem::ResourceManager;

void MonsterSpawner::Describe(engine::TypeBuilder<MonsterSpawner>& type) {
  type.Base<MonsterSource>();
  type.InertFields<&MonsterSpawner::defaultSpawnHeightOffset>();
}

void MonsterSpawner::Execute(const RoomCommandData& cmdData, RoomCommandHandler& handler) {
  if (cmdData.commandType != RoomCommandType::SpawnMonster) return;
  // Must come before the new list is stored, as it clears `monsterInfos_`.
  Release();
  monsterInfos_ = cmdData.monsterInfos;
  points_.Reset(handler.GetTransform(), SpawnPoints::Kind::Monster);
  deathCount_ = spawnedCount_ = 0;
  ++runCount_;
  // Walks a copy, because a `Release` during a monster's set-up would clear the member.
  for (const MonsterSpawnInfo& info : std::vector(monsterInfos_)) {
    // With 3 entries of which one fails, `spawnedCount_` ends at 3 and `deathCount_` at 1, so two
    // more deaths finish the wave.
    if (!Spawn(info)) ++deathCount_;
    ++spawnedCount_;
  }
  onAllSpawned();
}

bool MonsterSpawner::Spawn(const MonsterSpawnInfo& info) {
  const MonsterData* const data =
      info.IsValid() ? MonsterDataManager::GetMonsterData(info.monsterID, info.level) : nullptr;
  if (info.IsValid() && !data) {
    engine::Log::Error("Cannot find the config for monster [{0}] - level [{1}]", info.monsterID, info.level);
  }
  const std::string* const prefab = data ? MonsterDataManager::GetMonsterPrefab(info.monsterID) : nullptr;
  const engine::SceneObject* const original =
      prefab && ResourceManager::isValid()
          ? ResourceManager::Instance->GetPreloaded(*prefab, VTPackSystem::ResourceType::Character)
          : nullptr;
  // An invalid entry or missing data also gets here, with a null `original`, and `Place` then
  // returns false.
  return Place(info, original);
}

bool MonsterSpawner::Place(const MonsterSpawnInfo& info, const engine::SceneObject* original) {
  engine::ObjectPool* const pool = engine::ObjectPool::Find(PoolKey::MONSTER);
  // Take a place only for a monster that can be spawned.
  const VTTransform* const point = original && pool ? points_.Take() : nullptr;
  if (!point) return false;
  const LVector3 position = point->position() + LVector3::up * defaultSpawnHeightOffset;
  const auto rotation = point->rotation();
  engine::SceneObject* const object =
      pool->Spawn(original, LMathExtension::ToVector3(position), LMathExtension::ToQuaternion(rotation));
  if (!object) return false;
  MonsterRef monster;
  // A prefab with a `Player` is driven by a `MonsterPlayer`, which is added if needed; others must
  // bring their own `Monster`.
  if (object->GetComponent<Player>()) {
    monster = MonsterRef(object->GetOrAddComponent<MonsterPlayer>());
  } else if (auto* const own = object->GetComponent<Monster>()) {
    monster = MonsterRef(*own);
  }
  if (!monster) {
    pool->Despawn(*object);
    return false;
  }
  object->SetTag(original->GetTag());
  Battlefield::current->NameSpawned(*object);
  // Listed before `Init`, so that `OnMonsterDead` can find and count a monster that dies during
  // its set-up.
  aliveMonsters_.push_back(monster);
  FightableCharacter& character = *monster.Get()->GetCharacter();
  character.transform3D()->position(position);
  character.transform3D()->rotation(rotation);
  character.initialPosition = position;
  // Stays false unless `Init` returns true, so a set-up that breaks off counts as failed.
  bool isReady = false;
  GuardStep(*this, [&] { isReady = monster.Get()->Init(*this, info, info.bonusInfo); });
  if (!isReady) {
    // A monster whose set-up failed may still be active.
    pool->Despawn(*object);
    // Return true if `OnMonsterDead` has already removed the monster and counted its death: after false the
    // caller would count it again.
    return std::erase(aliveMonsters_, monster) == 0;
  }
  if (auto* const body = object->GetComponent<Lockstep::Collision::VTColliderProxy>()) {
    collision::VTPhysicsManager::New().AddCollider(*body);
  }
  core::Messenger::Broadcast(MessengerEvents::ON_MONSTER_SPAWNED_WITH_FACTION, info.faction);
  return true;
}

// With whole HP numbers, 99 of 100 gives 0, which is below 0.5, and 100 of 100 gives 1, which is
// not. True if no monster is alive.
bool MonsterSpawner::AreAllBelow(float part) const {
  return std::ranges::all_of(aliveMonsters_, [part](const MonsterRef& monster) {
    const FightableCharacter* const character = monster ? monster.Get()->GetCharacter() : nullptr;
    if (!character) return true;
    const int32_t left = character->maxHP() == 0 ? 0 : character->curHP() / character->maxHP();
    return static_cast<float>(left) < part;
  });
}

// ---- Death and removal

void MonsterSpawner::OnMonsterDead(IMonster& monster) {
  const auto found =
      std::ranges::find_if(aliveMonsters_, [&](const auto& own) { return own.Get() == &monster; });
  // A monster that is no longer listed is ignored, so no death counts twice.
  if (found == aliveMonsters_.end()) return;
  ++deathCount_;
  aliveMonsters_.erase(found);
  // Sent after count and list are updated, so that listeners see `IsAllDead` with this death
  // included.
  onMonsterDead();
}

void MonsterSpawner::Stop() {
  // Walks a copy, since a death reported during `Kill` erases from `aliveMonsters_`.
  for (const MonsterRef& monster : std::vector(aliveMonsters_)) {
    if (monster) monster.Get()->GetCharacter()->Kill(false);
  }
}

void MonsterSpawner::Release() {
  monsterInfos_.clear();
  // With the member emptied first, an `OnMonsterDead` during this loop finds nothing: it neither
  // counts nor sends an event.
  for (const MonsterRef& monster : std::exchange(aliveMonsters_, {})) {
    if (monster) monster.Get()->Release();
  }
}

void MonsterSpawner::Destroy() {
  // Removes the whole scene object; the monsters are released in `OnDestroyed`.
  engine::Service<engine::World>().Destroy(GetSceneObject());
}

}  // namespace battle
