/*
 * Keeps the register of a running battle: characters, players, projectiles, pickups, grasses and
 * capture centres, with look-ups over them. On creation the room makes itself the current
 * battlefield and battle, through which pickups and other code reach it. Objects enter and leave
 * through the Add and Remove methods; the lists hold references that can become empty, so readers
 * test them before use. The order of the lists decides many results, such as the first monster of
 * a faction, and SortAll brings several of them into a defined order. OnFixedUpdate steps the
 * projectiles and afterwards returns finished ones to their pool.
 */
#include "battle/room/BaseRoom.h"

#include "battle/actors/Monster.h"
#include "battle/data/GameLayer.h"
#include "battle/fighters/CharacterQueries.h"
#include "battle/fighters/CloakGrass.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/ports/MainCamera.h"
#include "battle/room/CaptureCenter.h"
#include "core/MessengerEvents.h"
#include "core/SceneOperations.h"
#include "engine/As.h"
#include "engine/ObjectPool.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "lockstep/loop/StepGuard.h"

namespace battle {

// ---- Its life

void BaseRoom::OnCreated() {
  // A second room is logged but still takes over as the current one.
  if (current) {
    engine::Log::Error("Duplicated room component! [{0}], [{1}]", current->GetSceneObject().GetName(),
                       GetSceneObject().GetName());
  }
  current = this;
  Battlefield::current = this;
  Battle::current = this;
  AddRoomObject(RICHAI_TARGET_GROUP);
  AddRoomObject(SCENE_MUSIC);
  Listen(MessengerEvents::LOADING_TASKS_ALL_DONE, &BaseRoom::OnLoadingTasksAllDone);
}

void BaseRoom::OnStarted() {
  const engine::Scene* const scene = GetSceneObject().GetScene();
  const auto roots = scene->GetRoots();
  // Walks a copy, because SetParent takes objects out of the scene's list of roots. Afterwards the
  // former roots lie below the room, where FindSceneObject searches.
  for (engine::Transform* const root : std::vector(roots.begin(), roots.end())) {
    if (root != &GetTransform()) root->SetParent(&GetTransform());
  }
}

void BaseRoom::OnDestroyed() {
  // A room that has been replaced must not clear the pointers of its successor.
  if (current != this) return;
  current = nullptr;
  Battlefield::current = nullptr;
  Battle::current = nullptr;
}

void BaseRoom::OnLoadingTasksAllDone() {
  loadingCompleted = true;
  InitSceneCamera();
}

// ---- The scene

engine::SceneObject& BaseRoom::AddRoomObject(std::string name) {
  return engine::World::Get().CreateObject(std::move(name), &GetTransform());
}

void BaseRoom::AttachToScene(engine::SceneObject& object, std::string_view parentName) {
  // An empty name means the room itself. A name that isn't found gets a new object below the room,
  // which later calls can find.
  engine::SceneObject* parent = parentName.empty() ? &GetSceneObject() : FindSceneObject(parentName);
  if (!parent) parent = &AddRoomObject(std::string(parentName));
  object.GetTransform().SetParent(&parent->GetTransform());
}

engine::SceneObject* BaseRoom::FindSceneObject(std::string_view name) const {
  return name.empty() ? nullptr : CommonExtern::FindChild(&GetSceneObject(), name);
}

void BaseRoom::FindSceneObjects(std::span<const std::string> objectNames,
                                std::vector<engine::SceneObject*>& objects, bool) const {
  for (const std::string& name : objectNames) {
    // Names without an object are skipped, so positions in `objects` need not match those in
    // `objectNames`. Earlier contents stay.
    if (engine::SceneObject* const found = FindSceneObject(name)) objects.push_back(found);
  }
}

engine::SceneObject* BaseRoom::GetCameraObject() const {
  const engine::Transform* const camera = GetTransform().Find(SCENE_CAMERA);
  return camera ? &camera->GetSceneObject() : nullptr;
}

void BaseRoom::InitSceneCamera() {
  if (!MainCamera::current) return;
  MainCamera::current->SetGameMainCamera(&GetSceneObject(), GetCameraObject(),
                                         GetTransform().Find(SCENE_CAMERA_TARGET));
}

// ---- Characters

void BaseRoom::AddCharacter(Character& character) {
  const std::string& name = character.GetSceneObject().GetName();
  // The name is the key of the register, so a character without one can't be entered.
  if (name.empty()) return;
  const auto found = characters_.find(name);
  // An entry whose character is gone doesn't block the name; OnAddCharacter overwrites it.
  // Registering the same character twice changes nothing.
  if (found != characters_.end() && found->second) {
    if (found->second != &character) engine::Log::Error("Duplicated character registration for [{0}]", name);
    return;
  }
  OnAddCharacter(character);
}

void BaseRoom::OnAddCharacter(Character& character) {
  characters_[character.GetSceneObject().GetName()] = &character;
  if (auto* const fighter = engine::As<FightableCharacter>(&character)) {
    fightableCharacters_.emplace_back(fighter);
  }
  if (auto* const player = engine::As<Player>(&character)) players_.emplace_back(player);
  // ChangeLocks informs only those present when the state changes, so a character who joins during
  // a lock has to be told here.
  if (IsLockingCharactersAI()) character.LockCharacterAI(true);
}

// Copies of one template share its name, but everybody here has one of his own, the same on every client.
void BaseRoom::NameSpawned(engine::SceneObject& object) {
  const std::string& name = object.GetName();
  // Cuts an old suffix before adding the new one: with the counter at 7, both "Bear" and
  // "Bear(Clone)3" become "Bear(Clone)8". Clients agree on the names only if they spawn in the
  // same order.
  object.SetName(name.substr(0, name.find("(Clone)")) + "(Clone)" + std::to_string(++spawned_));
}

void BaseRoom::RemoveCharacter(Character& character) {
  const auto found = characters_.find(character.GetSceneObject().GetName());
  // One that was refused as a duplicate is not the registered one.
  if (found == characters_.end() || found->second != &character) return;
  // Sent before the removal, so listeners can still look the character up.
  core::Messenger::Broadcast(MessengerEvents::ON_REMOVE_CHARACTER, character.networkID());
  characters_.erase(character.GetSceneObject().GetName());
  std::erase(fightableCharacters_, engine::As<FightableCharacter>(&character));
  std::erase(players_, engine::As<Player>(&character));
}

Character* BaseRoom::GetCharacter(const std::string& name) const {
  const auto found = characters_.find(name);
  return found == characters_.end() ? nullptr : found->second.Get();
}

Character* BaseRoom::GetCharacterByNetworkID(int32_t networkID) const {
  // Valid IDs begin at 1; characters with 0 must not match a search for 0.
  if (networkID < 1) return nullptr;
  for (const auto& [name, character] : characters_) {
    if (character && character->networkID() == networkID) return character.Get();
  }
  return nullptr;
}

// ---- Players

Player* BaseRoom::GetPlayer(int32_t playerID) const {
  for (const auto& player : players_) {
    if (player && player->playerID() == playerID) return player.Get();
  }
  return nullptr;
}

void BaseRoom::RelivePlayer(int32_t playerID) {
  Player* const player = GetPlayer(playerID);
  if (player && player->isDead && !player->playerData.isMonster) player->RelivePlayer(false);
}

void BaseRoom::ReliveAllPlayers() {
  // Walks a copy, so that a change to players_ during a revival can't disturb the loop.
  for (const auto& player : Refs<Player>(players_)) {
    if (player && player->isDead && !player->playerData.isMonster) player->RelivePlayer(false);
  }
}

const BaseRoom::Refs<Player>& BaseRoom::GetRealPlayers() {
  // The result is a reference to one shared buffer that the next call refills. Don't call this, or
  // GetPlayerIndex, while walking an earlier result; copy the list if it has to last.
  realPlayers_.clear();
  for (const auto& player : players_) {
    if (player && !player->playerData.isMonster) realPlayers_.push_back(player);
  }
  return realPlayers_;
}

int32_t BaseRoom::GetRealPlayerCount() const {
  // Counts by IsPerson, while GetRealPlayers filters by isMonster. Don't use this number as the
  // size of that list.
  return static_cast<int32_t>(std::ranges::count_if(
      players_, [](const auto& player) { return player && player->playerData.IsPerson(); }));
}

int32_t BaseRoom::GetPlayerIndex(int32_t playerID) {
  const auto& all = GetRealPlayers();
  const auto found = std::ranges::find_if(all, [&](const auto& p) { return p->playerID() == playerID; });
  // The position refers to the list of GetRealPlayers, not to players_; -1 if the player isn't in
  // it.
  return found == all.end() ? -1 : static_cast<int32_t>(found - all.begin());
}

bool BaseRoom::IsInSelfTeamEyeSight(int32_t networkID) const {
  // One teammate is enough, who either sees the character or shares the grass with it. Monsters on
  // the team don't count.
  return std::ranges::any_of(players_, [&](const auto& player) {
    return player && !player->playerData.isMonster && FactionManager::IsSelfTeamFriend(*player) &&
           (player->IsOtherInEyesight(networkID) || player->IsOtherInMyGrass(networkID));
  });
}

// ---- Monsters

// The best of a group; the first among equals.
template <class Better>
Monster* BaseRoom::FindMonster(int32_t groupID, Better&& better) const {
  Monster* best = nullptr;
  for (const auto& fighter : fightableCharacters_) {
    auto* const monster = engine::As<Monster>(fighter.Get());
    // `better` gets a null `best` until a first monster is accepted, so it has to handle that
    // case. It must return false for equals to keep the first one.
    if (monster && monster->groupID == groupID && better(*monster, best)) best = monster;
  }
  return best;
}

Monster* BaseRoom::GetMonsterGroupHead(int32_t groupID) const {
  return FindMonster(groupID, [](const Monster& monster, const Monster* best) {
    // The head is the valid monster with the lowest index. When it disappears, the next higher
    // index takes its place.
    return UtilEx::IsValid(&monster) && (!best || monster.groupIndex < best->groupIndex);
  });
}

bool BaseRoom::IsMonsterGroupHead(int32_t groupID, int32_t groupIndex) const {
  const Monster* const head = GetMonsterGroupHead(groupID);
  return head && head->groupIndex == groupIndex;
}

Monster* BaseRoom::GetTargetMonster(int32_t groupID, int32_t groupIndex) const {
  return FindMonster(groupID, [&](const Monster& monster, const Monster* best) {
    // Finds the group member directly ahead, that is, the highest index below the given one. With
    // the indices 0, 2 and 5 in a group, 5 gets 2, 2 gets 0, and 0 gets null.
    return monster.groupIndex < groupIndex && (!best || monster.groupIndex > best->groupIndex);
  });
}

Monster* BaseRoom::GetFirstMonster(int32_t faction) const {
  // If a faction has several monsters, list order decides; right after SortAll that is the lowest
  // network ID. Both HP queries below rely on this choice.
  for (const auto& fighter : fightableCharacters_) {
    auto* const monster = engine::As<Monster>(fighter.Get());
    if (monster && monster->faction() == faction) return monster;
  }
  return nullptr;
}

float BaseRoom::GetMonsterHpRatioByFaction(int32_t faction) const {
  const Monster* const monster = GetFirstMonster(faction);
  // Without a monster, or with a maximum of 0, the ratio is 0 instead of a division by zero.
  if (!monster || monster->maxHP() == 0) return 0;
  return static_cast<float>(monster->curHP()) / static_cast<float>(monster->maxHP());
}

float BaseRoom::GetMonsterHpByFaction(int32_t faction) const {
  const Monster* const monster = GetFirstMonster(faction);
  return monster ? static_cast<float>(monster->curHP()) : 0;
}

// ---- AI

void BaseRoom::ChangeLocks(bool lock) {
  // Locks are counted, so that several callers can hold one at the same time. For lock, lock,
  // unlock, unlock, the characters are told at the first and the last call only. An unlock too
  // many is logged and leaves the count at 0.
  const bool wasLocking = IsLockingCharactersAI();
  if (lock) {
    ++lockingTimes_;
  } else if (lockingTimes_ > 0) {
    --lockingTimes_;
  } else {
    engine::Log::Info("Mismatched call of DecreaseLockingTimes");
  }
  if (IsLockingCharactersAI() == wasLocking) return;
  // Copied first, since reacting to the lock may add or remove characters and so change the map.
  std::vector<engine::Ref<Character>> all;
  for (const auto& [name, character] : characters_) all.push_back(character);
  for (const auto& character : all) {
    if (character) character->LockCharacterAI(IsLockingCharactersAI());
  }
}

// ---- Projectiles

void BaseRoom::AddProjectileObject(GameplayObject& projectile) {
  projectileObjects_.emplace_back(&projectile);
}

void BaseRoom::OnFixedUpdate() {
  // Those that are launched meanwhile begin with the next tick.
  for (size_t i = 0, count = projectileObjects_.size(); i < count; ++i) {
    // A copy of the reference, not an alias: launching a projectile during the step can reallocate
    // the vector.
    const engine::Ref<GameplayObject> projectile = projectileObjects_[i];
    if (projectile) GuardStep(*projectile, [&] { projectile->OnFixedUpdate(); });
  }
  removeObjects_.clear();
  // Empty entries have to go first, because the next loop uses each one without a test. They are
  // left by DestoryProjectileReal and by projectiles whose objects are gone.
  std::erase_if(projectileObjects_, [](const auto& projectile) { return !projectile; });
  for (const auto& projectile : projectileObjects_) {
    // Resets the mark while reading it; otherwise the pooled object would carry it into its next
    // use.
    if (std::exchange(projectile->IsDestroy, false)) removeObjects_.push_back(projectile);
  }
  // Uses a separate list, as the call empties entries of projectileObjects_.
  for (const auto& projectile : removeObjects_) {
    if (projectile) DestoryProjectileReal(projectile->GetSceneObject());
  }
}

void BaseRoom::DestoryProjectileReal(engine::SceneObject& projectile) {
  GameplayObject* const object = projectile.GetComponent<GameplayObject>();
  // Only marked as gone while the list may be walked.
  const auto found = std::ranges::find(projectileObjects_, engine::Ref<GameplayObject>(object));
  // Without the test of `object`, a null pointer would match an entry that is already empty. The
  // emptied slot is erased in OnFixedUpdate.
  if (object && found != projectileObjects_.end()) *found = nullptr;
  engine::ObjectPool::Release(PoolKey::PROJECTILE, projectile);
}

// ---- Pickups

template <class Type, class T>
void BaseRoom::Lists<Type, T>::Add(Type type, T& pickup) {
  // None can't be a key, because ForEach takes it as the request for all types.
  if (type == Type::None) return;
  auto found = std::ranges::find(byType, type, &std::pair<Type, Refs<T>>::first);
  // New types go to the end, so groups are visited in the order in which their types first
  // appeared.
  if (found == byType.end()) found = byType.insert(byType.end(), {type, {}});
  found->second.emplace_back(&pickup);
}

template <class Type, class T>
void BaseRoom::Lists<Type, T>::Remove(Type type, T& pickup) {
  // Looks just in the group of `type`, so a pickup's type must not change between Add and Remove.
  const auto found = std::ranges::find(byType, type, &std::pair<Type, Refs<T>>::first);
  if (found != byType.end()) std::erase(found->second, &pickup);
}

// None stands for all types.
template <class Type, class T>
template <class Visit>
void BaseRoom::Lists<Type, T>::ForEach(Type type, Visit&& visit) const {
  // Walks the lists themselves; `visit` must not add or remove pickups.
  for (const auto& [key, list] : byType) {
    if (type != Type::None && type != key) continue;
    for (const auto& pickup : list) {
      if (pickup) visit(*pickup);
    }
  }
}

void BaseRoom::AddFood(Food& food) {
  foods_.Add(food.foodType, food);
}
void BaseRoom::RemoveFood(Food& food) {
  foods_.Remove(food.foodType, food);
}
void BaseRoom::AddDropWeapon(DropWeapon& weapon) {
  dropWeapons_.Add(weapon.weaponType, weapon);
}
void BaseRoom::RemoveDropWeapon(DropWeapon& weapon) {
  dropWeapons_.Remove(weapon.weaponType, weapon);
}

void BaseRoom::GetFoods(int32_t foodType, std::vector<Pickup*>& found) const {
  // Appends to `found` without clearing it. The value of EFoodType::None asks for food of all
  // types.
  foods_.ForEach(static_cast<EFoodType>(foodType), [&](Food& food) { found.push_back(&food); });
}

void BaseRoom::GetWeapons(int32_t weaponType, std::vector<Pickup*>& found) const {
  dropWeapons_.ForEach(static_cast<EWeaponType>(weaponType),
                       [&](DropWeapon& weapon) { found.push_back(&weapon); });
}

Food* BaseRoom::GetFood(int32_t networkID) const {
  Food* found = nullptr;
  foods_.ForEach(EFoodType::None, [&](Food& food) {
    // ForEach can't be stopped early, so the test of `found` keeps the first match.
    if (!found && food.GetNetWorkID() == networkID) found = &food;
  });
  return found;
}

DropWeapon* BaseRoom::GetWeapon(int32_t networkID) const {
  DropWeapon* found = nullptr;
  dropWeapons_.ForEach(EWeaponType::None, [&](DropWeapon& weapon) {
    if (!found && weapon.GetNetWorkID() == networkID) found = &weapon;
  });
  return found;
}

void BaseRoom::AddDropWeaponBox(DropWeaponBox& box) {
  // Adding a box again has no effect, whereas the lists of food and weapons don't check for
  // duplicates.
  if (std::ranges::find(allWeaponBoxList_, &box) == allWeaponBoxList_.end())
    allWeaponBoxList_.emplace_back(&box);
}

bool BaseRoom::PickWeapon(int32_t netID, std::function<void(int32_t weaponID)> picked) {
  DropWeapon* const weapon = GetWeapon(netID);
  if (weapon) {
    takenWeapons_.insert(netID);
    weapon->PickingWeapon([weaponID = weapon->weaponID, picked = std::move(picked)] { picked(weaponID); });
  }
  // Scripts of several clients may each ask for it; the later ones get nothing.
  return takenWeapons_.contains(netID);
}

void BaseRoom::OpenWeaponBox(int32_t weaponID, int32_t netID) {
  DropWeaponBox* const box = GetWeaponBox(weaponID, netID);
  if (!box) return;
  // Copied before Release, which sets the box's network ID to 0 and gives the object to the pool.
  // The weapon thus appears at the box's place with the same network ID.
  const WeaponSpawnInfo info = box->spawnerInfo;
  const LVector3 position = box->transform3D()->position();
  box->Release();
  SpawnWeapon(info, position, nullptr);
}

DropWeaponBox* BaseRoom::GetWeaponBox(int32_t weaponID, int32_t weaponNetID) const {
  for (const auto& box : allWeaponBoxList_) {
    // Both IDs have to match; the network ID alone is not enough.
    if (box && box->weaponID == weaponID && box->GetNetWorkID() == weaponNetID) return box.Get();
  }
  return nullptr;
}

std::vector<CloakGrass*> BaseRoom::GetGrasses() const {
  std::vector<CloakGrass*> grasses;
  for (const auto& grass : grasses_) {
    // Grass that is switched off is left out, so GetGrassTarget doesn't find it either.
    if (grass && grass->IsActiveAndEnabled()) grasses.push_back(grass.Get());
  }
  return grasses;
}

engine::Transform* BaseRoom::GetGrassTarget(std::string_view name) const {
  for (const CloakGrass* const grass : GetGrasses()) {
    if (grass->GetSceneObject().GetName() == name) return &grass->GetTransform();
  }
  return nullptr;
}

void BaseRoom::AddCaptureCenter(CaptureCenter& center) {
  // Adding a centre again moves it to the end, which makes it the preferred one.
  std::erase(captureCenters_, &center);
  captureCenters_.emplace_back(&center);
}

CaptureCenter* BaseRoom::GetCaptureCenter() const {
  const auto isOn = [](const auto& center) { return center && center->IsActiveAndEnabled(); };
  // Searches from the back: the active centre added last wins. If A and then B were added and B is
  // switched off, A is returned.
  const auto found = std::find_if(captureCenters_.rbegin(), captureCenters_.rend(), isOn);
  return found == captureCenters_.rend() ? nullptr : found->Get();
}

// ---- What the tick asks

bool BaseRoom::ApplyInputs(int32_t playerID, std::span<const LockstepInput> inputs) {
  Player* const player = GetPlayer(playerID);
  if (player) player->GetInputManager().ApplyInputs(inputs, playerID);
  // False tells the caller that the player isn't here and the inputs were not applied.
  return player != nullptr;
}

void BaseRoom::GetObjects(BattleList list, std::vector<BattleObjectRef>& objects) const {
  // Results are appended, and empty references are passed over in each case, so callers get
  // existing objects only.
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
      if (CaptureCenter* const center = GetCaptureCenter()) add(*center);
      return;
    case BattleList::Projectiles:
      return addAll(projectileObjects_);
  }
}

void BaseRoom::SortAll() {
  // Empty references have to be erased before each sort, because the sort keys are read through
  // them.
  const auto gone = [](const auto& ref) { return !ref; };
  const auto networkID = [](const auto& character) { return character->networkID(); };
  std::erase_if(fightableCharacters_, gone);
  // Sorting by network ID removes the influence of the order of joining. The sort is stable, so
  // characters with equal IDs keep their relative order.
  std::ranges::stable_sort(fightableCharacters_, {}, networkID);
  std::erase_if(players_, gone);
  std::ranges::stable_sort(players_, {}, networkID);
  std::erase_if(grasses_, gone);
  std::ranges::stable_sort(
      grasses_, {}, [](const auto& grass) { return std::string_view(grass->GetSceneObject().GetName()); });
  SortFoods([](const Food& a, const Food& b) { return a.GetNetWorkID() < b.GetNetWorkID(); });
}

void BaseRoom::SortFoods(const std::function<bool(Food&, Food&)>& isBefore) {
  // Sorts within each type; the order of the types themselves stays as it is.
  for (auto& [type, list] : foods_.byType) {
    std::erase_if(list, [](const auto& food) { return !food; });
    std::ranges::stable_sort(list, [&](const auto& a, const auto& b) { return isBefore(*a, *b); });
  }
}

void BaseRoom::Describe(engine::TypeBuilder<BaseRoom>& type) {
  type.Base<Component>();
}

}  // namespace battle
