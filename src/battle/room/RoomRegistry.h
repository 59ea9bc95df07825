// All characters and objects of a battle, in an order that is the same on all clients. Steps projectiles and
// stage objects, and locks the AI of all characters together. `Room` derives from this class, which
// implements a part of `Battlefield` for it.
#pragma once

#include <concepts>
#include <map>
#include <set>

#include "battle/fighters/CloakGrass.h"
#include "battle/fighters/ports/Battlefield.h"
#include "battle/pickups/DropWeapon.h"
#include "battle/pickups/Food.h"
#include "battle/room/CaptureCenter.h"
#include "battle/room/InMatch.h"
#include "battle/room/ports/StageParts.h"
#include "core/ReadByTicks.h"
#include "lockstep/loop/Battle.h"

namespace battle {

class Monster;

template <class T>
using RefList = std::vector<engine::Ref<T>>;

// A list of what ticks step and read.
template <std::derived_from<core::ReadByTicks> T>
using PartList = RefList<T>;

// All components below `root`, inactive ones included, as the stage may activate them.
template <std::derived_from<core::ReadByTicks> T>
RefList<T> Collect(const engine::SceneObject& root) {
  const auto found = root.GetComponentsInChildren<T>(true);
  return {found.begin(), found.end()};
}

class RoomRegistry : public Battlefield, public Battle {
 public:
  // ---- Characters
  // Gives a copy of a template a unique name.
  void NameSpawned(engine::SceneObject& object) override;
  void RemoveCharacter(Character& character) override;
  // By the name with which it joined the room, or its present one: scripts may rename characters.
  Character* GetCharacter(const std::string& name) const;
  bool HasCharacter(const Character& character) const override;
  Character* GetCharacterByNetworkID(int32_t networkID) const override;
  const RefList<FightableCharacter>& GetFightableCharacters() const override { return fightableCharacters_; }

  // ---- Players
  const RefList<Player>& GetPlayers() const { return players_; }
  Player* GetPlayer(int32_t playerID) const override;
  // All players except those that represent monsters. The next call overwrites the list.
  const RefList<Player>& GetRealPlayers() override;
  int32_t GetRealPlayerCount() const override;
  // Players whom people control at the moment, not the AI.
  RefList<Player> GetSteeredPlayers();
  int32_t GetPlayerIndex(int32_t playerID);
  bool IsInSelfTeamEyeSight(int32_t networkID) const override;

  // ---- Monsters
  Monster* GetMonsterGroupHead(int32_t groupID) const;
  bool IsMonsterGroupHead(int32_t groupID, int32_t groupIndex) const;
  // The monster that the one with `groupIndex` follows: that with the next lower index in the group.
  Monster* GetTargetMonster(int32_t groupID, int32_t groupIndex) const;
  // HP of the first monster of that faction, as a fraction of its maximum or as a number. 0 without such a
  // monster.
  float GetMonsterHpRatioByFaction(int32_t faction) const;
  float GetMonsterHpByFaction(int32_t faction) const;

  // ---- AI
  // Locks are counted: the AI runs again after as many unlocks.
  void LockAllCharactersAI() override { CountLock(1, false); }
  void UnlockAllCharactersAI() override { CountLock(-1, false); }
  // A lock that leaves players free whom people control, unless another lock holds them.
  void PauseCharactersAI() { CountLock(1, true); }
  void ResumeCharactersAI() { CountLock(-1, true); }
  bool IsLockingCharactersAI() const { return lockingTimes_ > 0; }

  // ---- Projectiles
  void AddProjectileObject(GameplayObject& projectile) override {
    projectileObjects_.emplace_back(&projectile);
  }
  void DestoryProjectileReal(engine::SceneObject& projectile) override;

  // ---- Pickups
  void AddFood(Food& food) override;
  void RemoveFood(Food& food) override;
  // Sorts the food within each food type.
  void SortFoods(const std::function<bool(Food&, Food&)>& isBefore);
  void GetFoods(int32_t foodType, std::vector<Pickup*>& found) const override;
  Food* GetFood(int32_t networkID) const;
  void AddDropWeapon(DropWeapon& weapon) override;
  void RemoveDropWeapon(DropWeapon& weapon) override;
  void GetWeapons(int32_t weaponType, std::vector<Pickup*>& found) const override;
  DropWeapon* GetWeapon(int32_t networkID) const;
  bool PickWeapon(int32_t playerID, int32_t netID, std::function<void(int32_t weaponID)> picked) override;
  void AddDropWeaponBox(DropWeaponBox& box) override;
  void RemoveDropWeaponBox(DropWeaponBox& box) override { std::erase(allWeaponBoxList_, &box); }
  DropWeaponBox* GetWeaponBox(int32_t weaponID, int32_t weaponNetID) const;
  // Number of objects in the arena that answers without a request have brought; a monster counts as several.
  size_t GetUnaskedLoad() const;

  // ---- Objects of the scene
  // These three leave out what can't take part in the match, see InMatch.h.
  void AddGrass(CloakGrass& grass) override;
  void AddCaptureCenter(CaptureCenter& center);
  // Steps `object` in each tick from now on while it is active.
  void AddStageObject(BattleObjectRef object);
  // Returns active grasses only.
  std::vector<CloakGrass*> GetGrasses() const;
  engine::Transform* GetGrassTarget(std::string_view name) const;
  // The newest active capture point.
  CaptureCenter* GetCaptureCenter() const;

  // ---- All objects
  // Appends the objects in the order in which every client steps them.
  void GetObjects(BattleList list, std::vector<BattleObjectRef>& objects) const override;

 protected:
  RoomRegistry() = default;

  // False if the character is known or only an avatar on a page, or its name is empty or taken.
  bool Register(Character& character);
  // Restarts the numbers in `NameSpawned` at 1. Called when loading ends.
  void ResetNames() { spawned_ = 0; }
  // Sorts all lists the same way on every client, whatever the order of arrival. `machines` of the scene come
  // before other stage objects.
  void Sort(std::vector<StageMachine*> machines);
  // Locks or frees each player as the current locks require. Call once a tick, as a bot or a person may take
  // over a player meanwhile.
  void UpdatePlayerLocks();
  void StepProjectiles();
  void StepStageObjects();

 private:
  // Pickups by type. Types are in the order in which they first appeared.
  template <class Type, class T>
  struct Lists {
    std::vector<std::pair<Type, PartList<T>>> byType;
    void Add(Type type, T& pickup);
    void Remove(Type type, T& pickup);
    template <class Visit>
    void ForEach(Type type, Visit&& visit) const;
  };

  template <class Better>
  Monster* FindMonster(int32_t groupID, Better&& better) const;
  Monster* GetFirstMonster(int32_t faction) const;
  // Adds a lock of all characters' AI or, with -1, takes one away.
  void CountLock(int32_t change, bool isPause);
  bool IsLocking(const Player& player) const;

  std::map<std::string, engine::Ref<Character>> characters_;  // by the names with which they joined
  PartList<FightableCharacter> fightableCharacters_;
  PartList<Player> players_;
  RefList<Player> realPlayers_;  // the last result of `GetRealPlayers`
  PartList<CloakGrass> grasses_;
  PartList<GameplayObject> projectileObjects_;
  RefList<GameplayObject> removeObjects_;
  Lists<EFoodType, Food> foods_;
  Lists<EWeaponType, DropWeapon> dropWeapons_;
  PartList<DropWeaponBox> allWeaponBoxList_;
  PartList<CaptureCenter> captureCenters_;
  std::vector<BattleObjectRef> stageObjects_;  // objects of the scene by name, then others as they arrived
  std::set<int32_t> takenWeapons_;             // network ids of weapons taken from the ground
  int32_t lockingTimes_ = 0;                   // locks of the characters' AI, pauses among them
  int32_t pausingTimes_ = 0;                   // locks that leave steered players free
  int32_t spawned_ = 0;
};

}  // namespace battle
