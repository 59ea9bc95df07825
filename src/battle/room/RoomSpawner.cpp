/*
 * Puts puppets, food, rewards, weapons and weapon boxes into a running battle, mostly as pooled
 * copies of preloaded prefabs. A puppet takes two steps: RequestPuppet builds a message and raises
 * a counter for its request id, and OnReceivePuppetRequest later spawns the puppet, lowers that
 * counter and tells the requester once it reaches zero. Food and weapons share one path: config
 * lookup, preloaded prefab, Place, then an Init call. Rune food also needs the position stored
 * when the player took the rune, and an opened box hands its weapon data on to SpawnWeapon.
 */
#include "battle/room/RoomSpawner.h"

#include "VTPackSystem/ResourceManager.h"
#include "battle/actors/Puppet.h"
#include "battle/data/DropInfo.h"
#include "battle/data/GameLayer.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/data/PuppetCheckCondition.h"
#include "battle/data/PuppetInfo.h"
#include "battle/data/PuppetRequestData.h"
#include "battle/fighters/CharacterQueries.h"
#include "battle/fighters/FactionManager.h"
#include "battle/room/Room.h"
#include "core/UtilExRandom.h"
#include "engine/As.h"
#include "engine/ObjectPool.h"
#include "engine/base/Log.h"
#include "math/LMathExtension.h"

namespace battle {

using engine::Log;
using engine::ObjectPool;
using engine::SceneObject;
using Lockstep::Math::LMathExtension;
using VTPackSystem::ResourceManager;
using VTPackSystem::ResourceType;

// ---- Puppets

engine::Json RoomSpawner::RequestPuppet(const PuppetInfo& info, int32_t requestID, FightableCharacter& owner,
                                        const engine::Delegate<int32_t()>& getTargetID,
                                        const CalculateTransform& calculateTransform,
                                        int32_t ownerBuffLevel) {
  PuppetRequestData request;
  request.puppetRequestID = requestID;
  request.ownerNetworkID = owner.networkID();
  request.puppetID = info.puppetID;
  request.ownerBuffLevel = ownerBuffLevel;
  request.dieWithOwner = info.dieWithOwner;
  request.isGhost = info.isGhost;
  // A puppet that summons another hands on the attack state it holds itself; any other owner gives
  // the name of its current state. Without the flag, attackDetailState keeps its default.
  if (info.getAttackDetailFromOwner) {
    const auto* const summoned = engine::As<Puppet>(&owner);
    request.attackDetailState = summoned ? summoned->attackDetailState : owner.GetCurrentStateName();
  }
  if (getTargetID) request.targetNetworkID = getTargetID();
  if (calculateTransform) {
    std::vector<engine::Vector3> transform = calculateTransform();
    // The callback may return fewer or more than two vectors. Resizing makes both reads below
    // valid: a missing direction becomes a default Vector3, and a third entry is dropped.
    transform.resize(2);
    request.pos = transform[0];
    request.dir = transform[1];
  }
  // An unknown id starts at 0, so three calls with the same requestID leave 3 here.
  // OnReceivePuppetRequest counts back down from that.
  ++puppetsMap_[requestID];
  return request.ToJson();
}

void RoomSpawner::OnReceivePuppetRequest(const engine::ScriptTable& table) {
  PuppetRequestData request;
  request.From(TableRow(table));
  const engine::Ref<FightableCharacter> requester =
      engine::As<FightableCharacter>(GetCharacterByNetworkID(request.ownerNetworkID));
  const PuppetData* const data = PuppetDataManager::GetPuppetData(request.puppetID);
  if (!requester || !data || !ResourceManager::isValid()) return;
  const SceneObject* const original =
      ResourceManager::Instance->GetPreloaded(data->prefab, ResourceType::Character);
  ObjectPool* const pool = ObjectPool::Find(PoolKey::PUPPET);
  if (!original || !pool) return;
  SceneObject* const object = pool->Spawn(original, request.pos, engine::Quaternion());
  if (!object) return;
  if (!object->GetComponent<Puppet>()) {
    Log::Error("Component [{0}] is required for [{1}]", "Puppet", object->GetName());
    pool->Despawn(*object);
    return;
  }
  SetUpPuppet(*object, request, *data, *requester);
  const auto waiting = puppetsMap_.find(request.puppetRequestID);
  // An id without an entry ends here with no callback, as the left test keeps the decrement from
  // running. With 2 puppets waiting, the first arrival leaves 1 and returns; the second leaves 0,
  // so the entry is erased and the requester is told once for the whole group.
  if (waiting == puppetsMap_.end() || --waiting->second > 0) return;
  puppetsMap_.erase(waiting);
  if (requester) requester->onReceivePuppetGenerated();
}

// Readies a spawned object: pose first, then network id and name, then setup, controller and
// target. The caller must have checked that the object has a Puppet component, since it is
// dereferenced here without a test.
void RoomSpawner::SetUpPuppet(SceneObject& object, const PuppetRequestData& request, const PuppetData& data,
                              FightableCharacter& requester) {
  Puppet& puppet = *object.GetComponent<Puppet>();
  if (puppet.moveAgent()) {
    puppet.moveAgent()->TeleportSimple(LMathExtension::ToLVector3(request.pos));
    puppet.moveAgent()->LookTo(LMathExtension::ToLVector3(request.dir));
  }
  puppet.networkID(request.puppetNetworkID);
  NameSpawned(object);
  // Setup gets the requester's superior if that is a FightableCharacter, else the requester
  // itself.
  auto* const superior = engine::As<FightableCharacter>(requester.GetSuperior());
  puppet.Setup(&data, superior ? superior : &requester, request.dieWithOwner, request.attackDetailState);
  puppet.InitController();
  auto* const target = engine::As<FightableCharacter>(GetCharacterByNetworkID(request.targetNetworkID));
  if (target) puppet.lockedOpponent(target);
}

// Appends to `puppets` without clearing it, so a caller that counts the result must pass an empty
// list, as CheckPuppets does. A puppet has to pass the id, faction and distance tests together.
void RoomSpawner::FindPuppets(const PuppetCheckCondition& condition, FightableCharacter& self,
                              std::vector<FightableCharacter*>& puppets) const {
  using Side = PuppetCheckCondition::PuppetFactionType;
  const auto fits = [&](const Puppet& puppet) {
    switch (condition.faction) {
      case Side::Any:
        return true;
      case Side::Friend:
        return FactionManager::IsFriendlyFaction(&self, &puppet);
      case Side::Opponent:
        return FactionManager::IsAgainstFaction(self, puppet);
      case Side::Myself:
        return puppet.owner() == &self;
    }
    return false;
  };
  for (const auto& fighter : GetFightableCharacters()) {
    auto* const puppet = engine::As<Puppet>(fighter.Get());
    // Don't use FightableCharacter::IsValid here: it is false for puppets that attacks can't target, but they
    // count, too.
    if (!UtilEx::IsValid(puppet) || !puppet->IsVisible() || !puppet->interactive()) continue;
    // An empty id list accepts any puppet id.
    const bool isListed =
        condition.puppetIDs.empty() ||
        std::ranges::find(condition.puppetIDs, puppet->puppetID) != condition.puppetIDs.end();
    // Squared values are compared, which saves a square root: with checkRadius 5, a puppet at
    // distance 4 gives 16 <= 25 and counts, and so does one at exactly 5.
    const float distance = (puppet->SimulatedPosition() - self.SimulatedPosition()).SquaredLength();
    if (isListed && fits(*puppet) && distance <= condition.checkRadius * condition.checkRadius) {
      puppets.push_back(puppet);
    }
  }
}

bool RoomSpawner::CheckPuppets(const PuppetCheckCondition& condition, FightableCharacter& self) const {
  std::vector<FightableCharacter*> found;
  FindPuppets(condition, self, found);
  if (found.empty()) return false;
  // With Any, one match is enough. Otherwise the number of matches must equal the number of listed
  // ids: for three ids, three puppets pass, but two or four fail.
  return condition.checkType == PuppetCheckCondition::CheckOption::Any ||
         found.size() == condition.puppetIDs.size();
}

// Works from the pool's spawned objects and not from the room's registry, so it needs no
// RoomSpawner object.
void RoomSpawner::DestroyAllPuppet() {
  const ObjectPool* const pool = ObjectPool::Find(PoolKey::PUPPET);
  if (!pool) return;
  for (const auto& object : pool->GetSpawned()) {
    auto* const puppet = object ? object->GetComponent<Puppet>() : nullptr;
    if (puppet) puppet->OnDeadStateEnd();
  }
}

// ---- Food

void RoomSpawner::DropPlayerFood(const engine::ScriptTable& data) const {
  const TableRow row(data);
  PlayerDropFood drop;
  drop.From(row);
  Player* const player = GetPlayer(drop.playerID);
  if (!player) return Log::Error("Food of player [{0}], who is not here", drop.playerID);
  const LVector3 position = player->transform3D()->position();
  for (const FoodSpawnInfo& info : drop.foodInfos) PlaceFood(info, position, player, false);
}

void RoomSpawner::DropRuneFood(const engine::ScriptTable& data) const {
  const TableRow row(data);
  RuneDropFood drop;
  drop.From(row);
  // OnRuneTaken stores this position, so it must have run for the player first. The entry stays
  // after use, and a later rune overwrites it.
  const auto taken = lastGetRunePos_.find(drop.getedPlayerID);
  if (taken == lastGetRunePos_.end()) {
    return Log::Error("Food of a rune for player [{0}], who took none", drop.getedPlayerID);
  }
  for (const FoodSpawnInfo& info : drop.foodInfos) PlaceFood(info, taken->second, nullptr, false);
}

namespace {

// Spawns a pooled copy at exactly `position` and returns its component `T`.
template <class T>
T* Place(const char* poolKey, const SceneObject& original, const LVector3& position) {
  ObjectPool* const pool = ObjectPool::Find(poolKey);
  SceneObject* const object =
      pool ? pool->Spawn(&original, LMathExtension::ToVector3(position), engine::Quaternion()) : nullptr;
  if (!object) return nullptr;
  T& part = object->GetOrAddComponent<T>();
  // Spawn got a converted engine vector; setting the LVector3 here gives the copy its position
  // without that conversion.
  part.transform3D()->position(position);
  object->SetTag(original.GetTag());
  return &part;
}

}  // namespace

void RoomSpawner::PlaceFood(const FoodSpawnInfo& info, const LVector3& position, Character* dropping,
                            bool create) {
  if (!create && !info.IsValid()) return;
  const FoodData* const data = FoodDataManager::GetFoodData(info.foodID);
  if (!data) return Log::Error("Cannot find the config for food [{0}]]", info.foodID);
  if (!ResourceManager::isValid()) return;
  const SceneObject* const original =
      ResourceManager::Instance->GetPreloaded(data->prefab, ResourceType::Reward);
  Food* const food = original ? Place<Food>(PoolKey::FOOD, *original, position) : nullptr;
  if (!food) return;
  // Player and monster drops pass a character and take the first branch; rune drops and SpawnFood
  // pass null and take the second.
  if (dropping) {
    food->Init(dropping, info);
  } else {
    food->InitOnRuneDrop(info);
  }
}

// ---- Rewards and weapons

void RoomSpawner::DropRoomRewards(const RoomRewardData& data, engine::Vector3 position) {
  StageServices::current->DropRewards(data, position);
}

void RoomSpawner::DropPlayerWeapon(const engine::ScriptTable& data) {
  const TableRow row(data);
  PlayerDropWeapon drop;
  drop.From(row);
  int32_t storeID = 0;
  row.Read("weaponStorePostionID", storeID);
  if (drop.weaponInfos.empty()) return Log::Error("Player [{0}] drops no weapon", drop.playerID);
  // The empty check above keeps this from being -1. With three weapons the bounds are 0 and 2.
  const auto last = static_cast<int32_t>(drop.weaponInfos.size()) - 1;
  // Drawn before the store lookup, so a missing store does not change how many random numbers are
  // used.
  const int32_t index = UtilEx::RandomRangeInt(0, last);
  const VTTransform* const store = StageServices::current->FindWeaponStore(storeID);
  if (!store) return Log::Error("There is no weapon store [{0}]", storeID);
  SpawnWeapon(drop.weaponInfos[static_cast<size_t>(index)], store->position(), GetPlayer(drop.playerID));
}

// Leaves boxes, not weapons: the weapon itself is spawned when OpenWeaponBox reads the box's info.
void RoomSpawner::MonsterDropWeapon(FightableCharacter& monster, std::span<const WeaponSpawnInfo> weaponInfos,
                                    const LVector3& position) {
  if (!ResourceManager::isValid()) return;
  for (const WeaponSpawnInfo& info : weaponInfos) {
    // Skip boxes without weapon data: nobody could open them, so they would stay for ever.
    if (!info.IsValid() || !WeaponDataManager::GetWeaponData(info.weaponID)) continue;
    const SceneObject* const original =
        ResourceManager::Instance->GetPreloaded(Room::WeaponBoxUrl, ResourceType::Equipment);
    auto* const box = original ? Place<DropWeaponBox>(PoolKey::WEAPONBOX, *original, position) : nullptr;
    if (box) box->Init(&monster, info);
  }
}

void RoomSpawner::SpawnWeapon(const WeaponSpawnInfo& info, const LVector3& position, Character* dropping) {
  constexpr LFloat kLift = LFloat::FromRaw(6000);
  if (!info.IsValid()) return;
  const WeaponData* const data = WeaponDataManager::GetWeaponData(info.weaponID);
  if (!data) return Log::Error("Cannot find the config for weapon [{0}]", info.weaponID);
  if (!ResourceManager::isValid()) return;
  const SceneObject* const original =
      ResourceManager::Instance->GetPreloaded(data->dropPrefab, ResourceType::Equipment);
  auto* const weapon = original ? Place<DropWeapon>(PoolKey::WEAPON, *original, position) : nullptr;
  if (!weapon) return;
  weapon->Init(dropping, info);
  // The lift is added to the position that Place set, after Init has run at the unlifted one.
  VTTransform& pose = *weapon->transform3D();
  pose.position(pose.position() + LVector3::up * kLift);
}

void RoomSpawner::OpenWeaponBox(int32_t weaponID, int32_t netID) {
  DropWeaponBox* const box = GetWeaponBox(weaponID, netID);
  if (!box) return;
  // Both values are copied before Release gives up the box, because the box must not be read after
  // that. The weapon then appears where the box stood, with no dropping character.
  const WeaponSpawnInfo info = box->spawnerInfo;
  const LVector3 position = box->transform3D()->position();
  box->Release();
  SpawnWeapon(info, position, nullptr);
}

}  // namespace battle
