// Everybody and everything in a battle, in the order in which all clients walk them. It steps what has no
// other owner, and locks the AI of all characters together.
#pragma once

#include <map>
#include <set>

#include "battle/fighters/CloakGrass.h"
#include "battle/pickups/DropWeapon.h"
#include "battle/pickups/Food.h"
#include "battle/room/CaptureCenter.h"
#include "battle/room/ports/StageParts.h"

namespace battle {

class Monster;

template <class T>
using Refs = std::vector<engine::Ref<T>>;

// Inactive ones too, as the stage may switch them on.
template <class T>
Refs<T> Collect(const engine::SceneObject& root) {
  const auto found = root.GetComponentsInChildren<T>(true);
  return {found.begin(), found.end()};
}

// Whether the part is there, in an object that is switched on.
template <class T>
bool IsOn(const engine::Ref<T>& part) {
  return part && part->GetSceneObject().IsActiveInHierarchy();
}

class RoomRegistry {
 public:
  // ---- Characters
  // Gives a copy of a template a name of its own.
  void NameSpawned(engine::SceneObject& object);
  // From the first load on the names of what appears count from 1.
  void ResetNames() { spawned_ = 0; }
  // False when it has no name, or somebody else's.
  bool AddCharacter(Character& character);
  void RemoveCharacter(Character& character);
  Character* GetCharacter(const std::string& name) const;
  Character* GetCharacterByNetworkID(int32_t networkID) const;
  const Refs<FightableCharacter>& GetFightableCharacters() const { return fightableCharacters_; }

  // ---- Players
  const Refs<Player>& GetPlayers() const { return players_; }
  Player* GetPlayer(int32_t playerID) const;
  // All but monsters. The list is reused by the next call.
  const Refs<Player>& GetRealPlayers();
  int32_t GetRealPlayerCount() const;
  int32_t GetPlayerIndex(int32_t playerID);
  bool IsInSelfTeamEyeSight(int32_t networkID) const;

  // ---- Monsters
  Monster* GetMonsterGroupHead(int32_t groupID) const;
  bool IsMonsterGroupHead(int32_t groupID, int32_t groupIndex) const;
  // The one ahead of that place in the group.
  Monster* GetTargetMonster(int32_t groupID, int32_t groupIndex) const;
  // Of the first one on that side; 0 without one.
  float GetMonsterHpRatioByFaction(int32_t faction) const;
  float GetMonsterHpByFaction(int32_t faction) const;

  // ---- AI
  // Counted: as many unlocks as locks set it free.
  void LockCharactersAI(bool lock);
  bool IsLockingCharactersAI() const { return lockingTimes_ > 0; }

  // ---- Projectiles
  void AddProjectileObject(GameplayObject& projectile) { projectileObjects_.emplace_back(&projectile); }
  void DestoryProjectileReal(engine::SceneObject& projectile);
  void StepProjectiles();

  // ---- Pickups
  void AddFood(Food& food);
  void RemoveFood(Food& food);
  // Each type's own list.
  void SortFoods(const std::function<bool(Food&, Food&)>& isBefore);
  void GetFoods(int32_t foodType, std::vector<Pickup*>& found) const;
  Food* GetFood(int32_t networkID) const;
  void AddDropWeapon(DropWeapon& weapon);
  void RemoveDropWeapon(DropWeapon& weapon);
  void GetWeapons(int32_t weaponType, std::vector<Pickup*>& found) const;
  DropWeapon* GetWeapon(int32_t networkID) const;
  bool PickWeapon(int32_t playerID, int32_t netID, std::function<void(int32_t weaponID)> picked);
  void AddDropWeaponBox(DropWeaponBox& box);
  void RemoveDropWeaponBox(DropWeaponBox& box) { std::erase(allWeaponBoxList_, &box); }
  DropWeaponBox* GetWeaponBox(int32_t weaponID, int32_t weaponNetID) const;

  // ---- What the scene brings
  void AddGrass(CloakGrass& grass) { grasses_.emplace_back(&grass); }
  // Those that are switched on.
  std::vector<CloakGrass*> GetGrasses() const;
  engine::Transform* GetGrassTarget(std::string_view name) const;
  void AddCaptureCenter(CaptureCenter& center);
  // The newest of those that are switched on.
  CaptureCenter* GetCaptureCenter() const;
  // Steps it from now on, whenever it is active.
  void AddStageObject(BattleObjectRef object);
  void StepStageObjects();

  // ---- All of them
  // Appends the objects in the order in which every client steps them.
  void GetObjects(BattleList list, std::vector<BattleObjectRef>& objects) const;
  // The same order on every client, whoever came first. The scene's machines go before whatever else is
  // there.
  void Sort(std::vector<StageMachine*> machines);

 private:
  // Pickups by type; the types in the order of their first one.
  template <class Type, class T>
  struct Lists {
    std::vector<std::pair<Type, Refs<T>>> byType;
    void Add(Type type, T& pickup);
    void Remove(Type type, T& pickup);
    template <class Visit>
    void ForEach(Type type, Visit&& visit) const;
  };

  template <class Better>
  Monster* FindMonster(int32_t groupID, Better&& better) const;
  Monster* GetFirstMonster(int32_t faction) const;

  std::map<std::string, engine::Ref<Character>> characters_;
  Refs<FightableCharacter> fightableCharacters_;
  Refs<Player> players_;
  Refs<Player> realPlayers_;  // the last answer
  Refs<CloakGrass> grasses_;
  Refs<GameplayObject> projectileObjects_;
  Refs<GameplayObject> removeObjects_;
  Lists<EFoodType, Food> foods_;
  Lists<EWeaponType, DropWeapon> dropWeapons_;
  Refs<DropWeaponBox> allWeaponBoxList_;
  Refs<CaptureCenter> captureCenters_;
  std::vector<BattleObjectRef> stageObjects_;  // those of the scene by their names, then as they appeared
  std::set<int32_t> takenWeapons_;             // from the ground, by network id
  int32_t lockingTimes_ = 0;
  int32_t spawned_ = 0;
};

}  // namespace battle
