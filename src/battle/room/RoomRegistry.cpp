/*
 * Keeps the lists of everything that takes part in a battle and answers lookups on them. Objects
 * enter through Register and the Add methods; Sort then brings those lists whose order of arrival
 * may differ into a common order, and GetObjects hands them out in it. Entries are references that
 * can turn null when their object goes, so loops test them, and the stepping and sorting methods
 * sweep the empty ones out. AI locks are two counters, of which CountLock changes both and
 * IsLocking derives the state of one player. Stepping tolerates lists that grow while they are
 * walked.
 */
#include "battle/room/RoomRegistry.h"

#include "battle/actors/Monster.h"
#include "battle/data/GameLayer.h"
#include "battle/fighters/CharacterQueries.h"
#include "battle/fighters/FactionManager.h"
#include "core/MessengerEvents.h"
#include "engine/As.h"
#include "engine/ObjectPool.h"
#include "engine/base/Log.h"
#include "lockstep/loop/StepGuard.h"

namespace battle {
namespace {

// True while a person is in control: the player stands for a person and the AI has not taken over.
// The answer can change during a match, so it is asked anew each time and not stored.
bool IsSteered(const Player& player) {
  return player.playerData.IsPerson() && !player.aiEnabled();
}

}  // namespace

// ---- Characters

bool RoomRegistry::Register(Character& character) {
  const std::string& name = character.GetSceneObject().GetName();
  // The name is the key in characters_, so an empty one can't be registered. HasCharacter compares
  // addresses and thus also finds a character that has been renamed since it joined.
  if (name.empty() || character.IsOnlyShown() || HasCharacter(character)) return false;
  // Compares the names with which the others joined: a page may have renamed one of them on this device
  // alone.
  engine::Ref<Character>& known = characters_[name];
  // A new name creates a null entry here, and a name whose character is gone leaves one too. Both
  // can be filled; only a living holder blocks the name.
  if (known) {
    engine::Log::Error("Duplicated character registration for [{0}]", name);
    return false;
  }
  known = &character;
  if (auto* const fighter = engine::As<FightableCharacter>(&character)) {
    fightableCharacters_.emplace_back(fighter);
  }
  auto* const player = engine::As<Player>(&character);
  if (player) {
    players_.emplace_back(player);
  } else {
    character.KeepLayer();
  }
  // A newcomer gets the lock state that the others already have. Players are judged singly, as a
  // pause spares those whom people steer; for other characters a lock of either kind counts.
  const bool isHeld = player ? IsLocking(*player) : IsLockingCharactersAI();
  // The character may still be held by a lock that ended while it was out of the room.
  if (isHeld || character.isHeldByRoom) character.LockCharacterAI(isHeld);
  return true;
}

// Replaces the "(Clone)" that copies of a template share by a unique number, the same on every client.
void RoomRegistry::NameSpawned(engine::SceneObject& object) {
  const std::string& name = object.GetName();
  // Cuts at the first "(Clone)", so repeated naming doesn't pile up suffixes. With spawned_ at 4,
  // "Wolf(Clone)" becomes "Wolf(Clone)5"; naming it again gives "Wolf(Clone)6". A name without the
  // mark is kept whole and gets it added.
  object.SetName(name.substr(0, name.find("(Clone)")) + "(Clone)" + std::to_string(++spawned_));
}

void RoomRegistry::RemoveCharacter(Character& character) {
  if (!HasCharacter(character)) return;
  // Sent before the lists change, while the character can still be found by its network ID.
  core::Messenger::Broadcast(MessengerEvents::ON_REMOVE_CHARACTER, character.networkID());
  // Erases by address and not by name, since the present name may differ from the key.
  std::erase_if(characters_, [&](const auto& entry) { return entry.second == &character; });
  std::erase(fightableCharacters_, engine::As<FightableCharacter>(&character));
  std::erase(players_, engine::As<Player>(&character));
}

bool RoomRegistry::HasCharacter(const Character& character) const {
  return std::ranges::any_of(characters_, [&](const auto& entry) { return entry.second == &character; });
}

Character* RoomRegistry::GetCharacter(const std::string& name) const {
  auto found = characters_.find(name);
  // The name at joining has priority. Only if it is unknown or its character is gone are the
  // present names searched, so a renamed character can't hide the one that joined under that name.
  if (found == characters_.end() || !found->second) {
    found = std::ranges::find_if(characters_, [&](const auto& entry) {
      return entry.second && entry.second->GetSceneObject().GetName() == name;
    });
  }
  return found == characters_.end() ? nullptr : found->second.Get();
}

Character* RoomRegistry::GetCharacterByNetworkID(int32_t networkID) const {
  // Network IDs below 1 identify nobody; without this check, such a value could match a character
  // that carries it as well.
  if (networkID < 1) return nullptr;
  for (const auto& [name, character] : characters_) {
    if (character && character->networkID() == networkID) return character.Get();
  }
  return nullptr;
}

// ---- Players

Player* RoomRegistry::GetPlayer(int32_t playerID) const {
  for (const auto& player : players_) {
    if (player && player->playerID() == playerID) return player.Get();
  }
  return nullptr;
}

const RefList<Player>& RoomRegistry::GetRealPlayers() {
  realPlayers_.clear();
  for (const auto& player : players_) {
    if (player && !player->playerData.isMonster) realPlayers_.push_back(player);
  }
  return realPlayers_;
}

int32_t RoomRegistry::GetRealPlayerCount() const {
  return static_cast<int32_t>(std::ranges::count_if(
      players_, [](const auto& player) { return player && player->playerData.IsPerson(); }));
}

RefList<Player> RoomRegistry::GetSteeredPlayers() {
  // A copy, because GetRealPlayers returns the shared list realPlayers_, which must not lose its
  // other players here. Its entries are never null, so the filter can dereference them.
  RefList<Player> players = GetRealPlayers();
  std::erase_if(players, [](const auto& player) { return !IsSteered(*player); });
  return players;
}

// Position among the real players, not in players_: if the list holds a monster's player and then
// persons 7 and 9, player 9 has index 1. Returns -1 for an unknown player or one that represents a
// monster. Overwrites realPlayers_ on the way.
int32_t RoomRegistry::GetPlayerIndex(int32_t playerID) {
  const auto& all = GetRealPlayers();
  const auto found = std::ranges::find_if(all, [&](const auto& p) { return p->playerID() == playerID; });
  return found == all.end() ? -1 : static_cast<int32_t>(found - all.begin());
}

bool RoomRegistry::IsInSelfTeamEyeSight(int32_t networkID) const {
  // One teammate who sees the target, or shares its grass, is enough for the whole team.
  return std::ranges::any_of(players_, [&](const auto& player) {
    return player && !player->playerData.isMonster && FactionManager::IsSelfTeamFriend(*player) &&
           (player->stealth.IsOtherInEyesight(networkID) || player->IsOtherInMyGrass(networkID));
  });
}

// ---- Monsters

// The monster of the group that `better` prefers; the first one among equals.
template <class Better>
Monster* RoomRegistry::FindMonster(int32_t groupID, Better&& better) const {
  Monster* best = nullptr;
  for (const auto& fighter : fightableCharacters_) {
    auto* const monster = engine::As<Monster>(fighter.Get());
    // `better` gets null for `best` until a first monster has been accepted, so each predicate has
    // to handle that. It replaces `best` only when it returns true, so a strict comparison keeps
    // the earlier of two equals.
    if (monster && monster->groupID == groupID && better(*monster, best)) best = monster;
  }
  return best;
}

// The head is the valid monster with the lowest groupIndex. If indices 2, 3 and 5 are present, it
// is 2; once that one is gone, 3 takes over without any stored state.
Monster* RoomRegistry::GetMonsterGroupHead(int32_t groupID) const {
  return FindMonster(groupID, [](const Monster& monster, const Monster* best) {
    return UtilEx::IsValid(&monster) && (!best || monster.groupIndex < best->groupIndex);
  });
}

bool RoomRegistry::IsMonsterGroupHead(int32_t groupID, int32_t groupIndex) const {
  const Monster* const head = GetMonsterGroupHead(groupID);
  return head && head->groupIndex == groupIndex;
}

Monster* RoomRegistry::GetTargetMonster(int32_t groupID, int32_t groupIndex) const {
  return FindMonster(groupID, [&](const Monster& monster, const Monster* best) {
    // Keeps the highest index that is still below the given one. In a group of 1, 2 and 4, monster
    // 4 follows 2, and monster 1 gets null as it has nobody ahead.
    return monster.groupIndex < groupIndex && (!best || monster.groupIndex > best->groupIndex);
  });
}

Monster* RoomRegistry::GetFirstMonster(int32_t faction) const {
  for (const auto& fighter : fightableCharacters_) {
    auto* const monster = engine::As<Monster>(fighter.Get());
    if (monster && monster->faction() == faction) return monster;
  }
  return nullptr;
}

float RoomRegistry::GetMonsterHpRatioByFaction(int32_t faction) const {
  const Monster* const monster = GetFirstMonster(faction);
  // A maximum of 0 gives 0 as well, which avoids a division by zero.
  if (!monster || monster->maxHP() == 0) return 0;
  return static_cast<float>(monster->curHP()) / static_cast<float>(monster->maxHP());
}

float RoomRegistry::GetMonsterHpByFaction(int32_t faction) const {
  const Monster* const monster = GetFirstMonster(faction);
  return monster ? static_cast<float>(monster->curHP()) : 0;
}

// ---- AI

void RoomRegistry::CountLock(int32_t change, bool isPause) {
  const bool wasLocking = IsLockingCharactersAI();
  // An unlock without a matching lock is logged and dropped before either counter changes, so
  // lockingTimes_ never falls below 0.
  if (lockingTimes_ + change < 0) return engine::Log::Info("Mismatched call of DecreaseLockingTimes");
  lockingTimes_ += change;
  // Clamped: scripts may end a pause by `UnlockAllCharactersAI`.
  pausingTimes_ = std::clamp(pausingTimes_ + (isPause ? change : 0), 0, lockingTimes_);
  if (IsLockingCharactersAI() != wasLocking) {
    std::vector<engine::Ref<Character>> all;
    // Copied first, as a character whose AI starts or stops may make others join or leave, which
    // would disturb a walk over the map.
    for (const auto& [name, character] : characters_) all.push_back(character);
    for (const auto& character : all) {
      if (character) character->LockCharacterAI(IsLockingCharactersAI());
    }
  }
  // The loop above treats all characters alike. This call then frees the steered players again if
  // only pauses are in force, and it also covers changes between pause and full lock, for which
  // the loop doesn't run.
  UpdatePlayerLocks();
}

bool RoomRegistry::IsLocking(const Player& player) const {
  // Pauses are counted among the locks, so for a steered player they are subtracted: 2 locks with
  // 2 pauses leave the player free, 2 with 1 do not. For the others, one lock of either kind is
  // enough.
  return lockingTimes_ > (IsSteered(player) ? pausingTimes_ : 0);
}

void RoomRegistry::UpdatePlayerLocks() {
  // Without locks there is nothing to adjust, as CountLock frees all characters when the last one
  // ends.
  if (!IsLockingCharactersAI()) return;
  // Iterate by index: a bot that goes on may change the list.
  for (size_t i = 0; i < players_.size(); ++i) {
    const engine::Ref<Player> player = players_[i];
    if (player && player->isHeldByRoom != IsLocking(*player)) player->LockCharacterAI(IsLocking(*player));
  }
}

// ---- Projectiles

void RoomRegistry::StepProjectiles() {
  // Projectiles launched during this loop first step in the next tick.
  for (size_t i = 0, count = projectileObjects_.size(); i < count; ++i) {
    // A copy of the reference, as a launch during the step can make the list reallocate.
    const engine::Ref<GameplayObject> projectile = projectileObjects_[i];
    if (projectile) GuardStep(*projectile, [&] { projectile->OnFixedUpdate(); });
  }
  removeObjects_.clear();
  // Empty entries are removed only now, after the walk by index. The next loop relies on it, since
  // it dereferences without a test.
  std::erase_if(projectileObjects_, [](const auto& projectile) { return !projectile; });
  for (const auto& projectile : projectileObjects_) {
    // Reads and clears the mark in one step, so that it doesn't stay on an object that goes back
    // to the pool. Releasing waits for a loop of its own, because it sets entries of
    // projectileObjects_ to null.
    if (std::exchange(projectile->IsDestroy, false)) removeObjects_.push_back(projectile);
  }
  for (const auto& projectile : removeObjects_) {
    if (projectile) DestoryProjectileReal(projectile->GetSceneObject());
  }
}

void RoomRegistry::DestoryProjectileReal(engine::SceneObject& projectile) {
  GameplayObject* const object = projectile.GetComponent<GameplayObject>();
  // Set to null rather than erased, as `StepProjectiles` may be walking the list.
  const auto found = std::ranges::find(projectileObjects_, engine::Ref<GameplayObject>(object));
  // Without the test of `object`, a projectile lacking the component would match an entry that is
  // already null. The scene object goes back to the pool in either case.
  if (object && found != projectileObjects_.end()) *found = nullptr;
  engine::ObjectPool::Release(PoolKey::PROJECTILE, projectile);
}

// ---- Pickups

template <class Type, class T>
void RoomRegistry::Lists<Type, T>::Add(Type type, T& pickup) {
  // None stands for all types in ForEach, so it can't be a type of its own. A pickup of that type
  // is not listed, and lookups by network ID don't find it.
  if (type == Type::None) return;
  auto found = std::ranges::find(byType, type, &std::pair<Type, RefList<T>>::first);
  if (found == byType.end()) found = byType.insert(byType.end(), {type, {}});
  found->second.emplace_back(&pickup);
}

template <class Type, class T>
void RoomRegistry::Lists<Type, T>::Remove(Type type, T& pickup) {
  const auto found = std::ranges::find(byType, type, &std::pair<Type, RefList<T>>::first);
  // Searches only the list of the given type, so a pickup must still have the type with which it
  // was added.
  if (found != byType.end()) std::erase(found->second, &pickup);
}

// Calls `visit` for each pickup of the type, or of all types for `Type::None`.
template <class Type, class T>
template <class Visit>
void RoomRegistry::Lists<Type, T>::ForEach(Type type, Visit&& visit) const {
  for (const auto& [key, list] : byType) {
    if (type != Type::None && type != key) continue;
    for (const auto& pickup : list) {
      if (pickup) visit(*pickup);
    }
  }
}

void RoomRegistry::AddFood(Food& food) {
  foods_.Add(food.foodType, food);
}
void RoomRegistry::RemoveFood(Food& food) {
  foods_.Remove(food.foodType, food);
}
void RoomRegistry::AddDropWeapon(DropWeapon& weapon) {
  dropWeapons_.Add(weapon.weaponType, weapon);
}
void RoomRegistry::RemoveDropWeapon(DropWeapon& weapon) {
  dropWeapons_.Remove(weapon.weaponType, weapon);
}

void RoomRegistry::GetFoods(int32_t foodType, std::vector<Pickup*>& found) const {
  // The numeric value of None selects foods of all types. The results are appended, and what
  // `found` already holds stays.
  foods_.ForEach(static_cast<EFoodType>(foodType), [&](Food& food) { found.push_back(&food); });
}

void RoomRegistry::GetWeapons(int32_t weaponType, std::vector<Pickup*>& found) const {
  dropWeapons_.ForEach(static_cast<EWeaponType>(weaponType),
                       [&](DropWeapon& weapon) { found.push_back(&weapon); });
}

Food* RoomRegistry::GetFood(int32_t networkID) const {
  Food* found = nullptr;
  foods_.ForEach(EFoodType::None, [&](Food& food) {
    // ForEach can't be stopped early, so the test of `found` keeps the first match.
    if (!found && food.GetNetWorkID() == networkID) found = &food;
  });
  return found;
}

DropWeapon* RoomRegistry::GetWeapon(int32_t networkID) const {
  DropWeapon* found = nullptr;
  dropWeapons_.ForEach(EWeaponType::None, [&](DropWeapon& weapon) {
    if (!found && weapon.GetNetWorkID() == networkID) found = &weapon;
  });
  return found;
}

void RoomRegistry::AddDropWeaponBox(DropWeaponBox& box) {
  // A box may announce itself repeatedly, but is listed once. GetUnaskedLoad would otherwise count
  // it twice.
  if (std::ranges::find(allWeaponBoxList_, &box) == allWeaponBoxList_.end())
    allWeaponBoxList_.emplace_back(&box);
}

bool RoomRegistry::PickWeapon(int32_t playerID, int32_t netID, std::function<void(int32_t weaponID)> picked) {
  DropWeapon* const weapon = GetWeapon(netID);
  if (weapon) {
    // Recorded before the weapon handles the pick, so the result below doesn't depend on whether
    // the weapon still exists afterwards. The entry is never removed here, and a repeated request
    // for the same network ID still returns true.
    takenWeapons_.insert(netID);
    weapon->PickingWeapon(playerID,
                          [weaponID = weapon->weaponID, picked = std::move(picked)] { picked(weaponID); });
  }
  // Returns true for a weapon taken earlier, too: for false, WeaponManager::PickWeapon would give the player
  // a copy of it.
  return takenWeapons_.contains(netID);
}

DropWeaponBox* RoomRegistry::GetWeaponBox(int32_t weaponID, int32_t weaponNetID) const {
  for (const auto& box : allWeaponBoxList_) {
    // Both IDs must match, so a request that pairs a box's network ID with another weapon gets
    // null.
    if (box && box->weaponID == weaponID && box->GetNetWorkID() == weaponNetID) return box.Get();
  }
  return nullptr;
}

size_t RoomRegistry::GetUnaskedLoad() const {
  size_t load = 0;
  for (const auto& fighter : fightableCharacters_) {
    const auto* const monster = fighter ? fighter->GetComponent<IMonster>() : nullptr;
    const MonsterSpawnInfo* const info = monster ? monster->GetSpawnInfo() : nullptr;
    // A monster adds its own arena load, while a pickup or box adds 1. An unasked monster with a
    // load of 3, two such foods and one such box make 6.
    if (info && info->isUnasked) load += info->GetArenaLoad();
  }
  const auto count = [&](const auto& pickup) { load += pickup.spawnerInfo.isUnasked; };
  foods_.ForEach(EFoodType::None, count);
  dropWeapons_.ForEach(EWeaponType::None, count);
  for (const auto& box : allWeaponBoxList_) {
    if (box) count(*box);
  }
  return load;
}

void RoomRegistry::AddGrass(CloakGrass& grass) {
  if (CanTakePart(grass.GetSceneObject())) grasses_.emplace_back(&grass);
}

std::vector<CloakGrass*> RoomRegistry::GetGrasses() const {
  std::vector<CloakGrass*> grasses;
  for (const auto& grass : grasses_) {
    if (grass && grass->IsActiveAndEnabled()) grasses.push_back(grass.Get());
  }
  return grasses;
}

engine::Transform* RoomRegistry::GetGrassTarget(std::string_view name) const {
  for (const CloakGrass* const grass : GetGrasses()) {
    if (grass->GetSceneObject().GetName() == name) return &grass->GetTransform();
  }
  return nullptr;
}

void RoomRegistry::AddCaptureCenter(CaptureCenter& center) {
  // A center that is added again moves to the end of the list and so counts as the newest, which
  // GetCaptureCenter looks for from the back.
  std::erase(captureCenters_, &center);
  if (CanTakePart(center.GetSceneObject())) captureCenters_.emplace_back(&center);
}

CaptureCenter* RoomRegistry::GetCaptureCenter() const {
  const auto isOn = [](const auto& center) { return center && center->IsActiveAndEnabled(); };
  const auto found = std::find_if(captureCenters_.rbegin(), captureCenters_.rend(), isOn);
  return found == captureCenters_.rend() ? nullptr : found->Get();
}

void RoomRegistry::StepStageObjects() {
  std::erase_if(stageObjects_, [](const BattleObjectRef& object) { return !object.component; });
  // Objects added during the walk don't extend it, and the second bound stops it in time if the
  // list shrinks meanwhile.
  for (size_t i = 0, count = stageObjects_.size(); i < std::min(count, stageObjects_.size()); ++i) {
    // A copy, since a step may add stage objects and so move the entries in memory.
    const BattleObjectRef object = stageObjects_[i];
    if (!object.component || !object.component->IsActiveAndEnabled()) continue;
    GuardStep(*object.component, [&] { object.object->OnFixedUpdate(); });
  }
}

void RoomRegistry::AddStageObject(BattleObjectRef object) {
  if (!object.component || !CanTakePart(object.component->GetSceneObject())) return;
  const auto found = std::ranges::find(stageObjects_, object.object, &BattleObjectRef::object);
  if (found != stageObjects_.end()) {
    // The object is already listed and alive, so it keeps its place and isn't stepped twice in a
    // tick.
    if (found->GoesOn()) return;
    // The entry is left from a destroyed object at the same address.
    stageObjects_.erase(found);
  }
  stageObjects_.push_back(object);
}

// ---- All objects

void RoomRegistry::GetObjects(BattleList list, std::vector<BattleObjectRef>& objects) const {
  const auto add = [&](auto& object) { objects.emplace_back(object); };
  const auto addAll = [&](const auto& refs) {
    for (const auto& ref : refs) {
      if (ref) add(*ref);
    }
  };
  switch (list) {
    case BattleList::Fighters:
      return addAll(fightableCharacters_);
    case BattleList::Players:
      return addAll(players_);
    case BattleList::Monsters:
      // Monsters have no list of their own. They are filtered from the fighters and so keep the
      // fighters' order.
      for (const auto& fighter : fightableCharacters_) {
        if (auto* const monster = engine::As<Monster>(fighter.Get())) add(*monster);
      }
      return;
    case BattleList::Foods:
      return foods_.ForEach(EFoodType::None, add);
    case BattleList::Weapons:
      return dropWeapons_.ForEach(EWeaponType::None, add);
    case BattleList::WeaponBoxes:
      return addAll(allWeaponBoxList_);
    case BattleList::CaptureCenter:
      // Adds one center at most, even if several are listed.
      if (CaptureCenter* const center = GetCaptureCenter()) add(*center);
      return;
    case BattleList::Projectiles:
      return addAll(projectileObjects_);
  }
}

void RoomRegistry::Sort(std::vector<StageMachine*> machines) {
  const auto gone = [](const auto& ref) { return !ref; };
  const auto networkID = [](const auto& character) { return character->networkID(); };
  // Empty references must go before each sort, as the key is read through them. The sorts are
  // stable, so entries with equal keys keep their previous order.
  std::erase_if(fightableCharacters_, gone);
  std::ranges::stable_sort(fightableCharacters_, {}, networkID);
  std::erase_if(players_, gone);
  std::ranges::stable_sort(players_, {}, networkID);
  // The cutscene is known only after its configuration has started.
  const auto isOut = [](const auto& part) { return !part || !CanTakePart(part->GetSceneObject()); };
  std::erase_if(captureCenters_, isOut);
  std::erase_if(grasses_, isOut);
  std::ranges::stable_sort(
      grasses_, {}, [](const auto& grass) { return std::string_view(grass->GetSceneObject().GetName()); });
  SortFoods([](const Food& a, const Food& b) { return a.GetNetWorkID() < b.GetNetWorkID(); });
  std::ranges::stable_sort(machines, {}, [](const StageMachine* machine) {
    return std::string_view(machine->GetSceneObject().GetName());
  });
  // The list is emptied and rebuilt through AddStageObject, machines first. A machine that was
  // listed before appears again among `others` and is skipped there as known, while objects that
  // are gone or can't take part drop out.
  const auto others = std::exchange(stageObjects_, {});
  for (StageMachine* const machine : machines) AddStageObject(BattleObjectRef(*machine));
  for (const BattleObjectRef& other : others) AddStageObject(other);
}

void RoomRegistry::SortFoods(const std::function<bool(Food&, Food&)>& isBefore) {
  for (auto& [type, list] : foods_.byType) {
    // `isBefore` receives plain references, so empty entries have to go first. The order of the
    // types themselves is not touched.
    std::erase_if(list, [](const auto& food) { return !food; });
    std::ranges::stable_sort(list, [&](const auto& a, const auto& b) { return isBefore(*a, *b); });
  }
}

}  // namespace battle
