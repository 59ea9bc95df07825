// The battle as fighters see it: who takes part, and functions that add, remove and find objects. The room
// implements it; the defaults are for fighters outside a battle.
#pragma once

#include <functional>

#include "battle/data/SpawnInfo.h"
#include "engine/SceneObject.h"
#include "engine/base/Provided.h"
#include "lockstep/objects/GameplayObject.h"
#include "math/LVector3.h"

namespace battle {

class Character;
class CloakGrass;
class DropWeapon;
class DropWeaponBox;
class FightableCharacter;
class Food;
class Pickup;
class Player;
struct PuppetCheckCondition;

class Battlefield {
 public:
  // The current room.
  static inline engine::Provided<Battlefield> current;

  virtual ~Battlefield() = default;

  // State of the battle.
  virtual bool IsInBattleRoom() const { return false; }
  virtual bool isBattleEnded() const { return false; }
  // Online always true, even while loading: the simulation tests it, and clients load at different speeds.
  virtual bool isLoadingCompleted() const { return true; }
  virtual bool isMinimapEnabled() const { return false; }
  virtual bool isFullMapBattle() const { return false; }
  // The stage's time in seconds. Conditions of states and stages test it.
  virtual LFloat stageTime() const { return LFloat::zero; }
  // True from `begin` on until just before `end`, both in seconds; an `end` of 0 means no end. Always false
  // before the stage's time runs.
  bool IsStageTimeIn(LFloat begin, LFloat end) const {
    const LFloat time = stageTime();
    return time > LFloat::zero && time >= begin && (end == LFloat::zero || time < end);
  }

  // All fighters, in the same order on every client. Iterate over a copy if a call may add or remove some.
  virtual const std::vector<engine::Ref<FightableCharacter>>& GetFightableCharacters() const;
  // Players, bots among them, but no monsters. The list is reused by the next call.
  virtual const std::vector<engine::Ref<Player>>& GetRealPlayers();
  virtual Player* GetPlayer(int32_t /*playerID*/) const { return nullptr; }
  // Whether the character takes part now, dead or alive. Riders don't.
  virtual bool HasCharacter(const Character& /*character*/) const { return false; }
  virtual Character* GetCharacterByNetworkID(int32_t /*networkID*/) const { return nullptr; }
  // Gives a copy of a template a unique name. Call it before the copy is set up and added.
  virtual void NameSpawned(engine::SceneObject& /*object*/) {}
  virtual void AddCharacter(Character& /*character*/) {}
  // Whether this is a developers' test scene, where fighters enter the room by themselves.
  virtual bool IsTestScene() const { return false; }
  virtual void RemoveCharacter(Character& /*character*/) {}
  virtual void AddGrass(CloakGrass& /*grass*/) {}

  // Append the pickups on the ground that have the given type; type 0 means all. The order is the same on
  // every client.
  virtual void GetFoods(int32_t /*foodType*/, std::vector<Pickup*>& /*found*/) const {}
  virtual void GetWeapons(int32_t /*weaponType*/, std::vector<Pickup*>& /*found*/) const {}
  virtual void AddFood(Food& /*food*/) {}
  virtual void RemoveFood(Food& /*food*/) {}
  virtual void AddDropWeapon(DropWeapon& /*weapon*/) {}
  virtual void RemoveDropWeapon(DropWeapon& /*weapon*/) {}
  virtual void AddDropWeaponBox(DropWeaponBox& /*box*/) {}
  virtual void RemoveDropWeaponBox(DropWeaponBox& /*box*/) {}

  // This device's player. Nothing simulated may depend on it.
  Player* GetSelfPlayer() const { return GetPlayer(battleValues.selfPlayerID); }
  // False for avatars on pages, whatever data they have.
  bool IsSelfPlayer(const Player* player) const;
  virtual bool IsInSelfTeamEyeSight(int32_t /*networkID*/) const { return false; }

  // Locks are counted: the AI runs again after as many unlocks as locks.
  virtual void LockAllCharactersAI() {}
  virtual void UnlockAllCharactersAI() {}

  // Add a projectile to the battle, and remove it.
  virtual void AddProjectileObject(GameplayObject& /*projectile*/) {}
  virtual void DestoryProjectileReal(engine::SceneObject& /*projectile*/) {}

  // Makes `object` a child of the scene object named `parentName`, or of the room if the name is empty. Its
  // position in the world stays the same.
  virtual void AttachToScene(engine::SceneObject& /*object*/, std::string_view /*parentName*/ = {}) {}
  // Appends the scene objects with these names, in the order of the names. Skips names that don't exist.
  virtual void FindSceneObjects(std::span<const std::string> /*objectNames*/,
                                std::vector<engine::SceneObject*>& /*objects*/, bool /*activeOnly*/) const {}

  // Find puppets that fit a condition, as seen from `owner`.
  virtual void FindPuppets(const PuppetCheckCondition& /*condition*/, FightableCharacter& /*owner*/,
                           std::vector<FightableCharacter*>& /*puppets*/) const {}
  virtual bool CheckPuppets(const PuppetCheckCondition& /*condition*/, FightableCharacter& /*owner*/) const {
    return false;
  }

  // Put items on the ground, most of them dropped by a fighter.
  virtual void MonsterDropFood(FightableCharacter& /*monster*/, std::span<const FoodSpawnInfo> /*foods*/,
                               const LVector3& /*position*/) {}
  virtual void MonsterDropWeapon(FightableCharacter& /*monster*/,
                                 std::span<const WeaponSpawnInfo> /*weapons*/, const LVector3& /*position*/) {
  }
  virtual void SpawnFood(const FoodSpawnInfo& /*info*/, const LVector3& /*position*/) {}
  virtual void SpawnWeapon(const WeaponSpawnInfo& /*info*/, const LVector3& /*position*/,
                           Character* /*dropping*/) {}
  virtual void DropRoomRewards(const RoomRewardData& /*data*/, engine::Vector3 /*position*/) {}
  // Stores where a player took a rune. Scripts later drop the food that the rune gives at this position.
  virtual void OnRuneTaken(int32_t /*playerID*/, const LVector3& /*position*/) {}
  virtual LVector3 GetRunePosition(int32_t /*playerID*/) const { return LVector3::zero; }
  // Sets how often the bot `player` may give itself the status effect `secretBuff` and starts the cooldown,
  // both from the values in `player`.
  virtual void SetSecretData(Player& /*player*/) {}

  // Has a player change to its other weapon.
  virtual void ChangeWeapon(int32_t /*playerID*/) {}
  // Lets a dropped weapon fly to the player; `picked` gets its id on arrival. Returns whether a weapon with
  // that network id lies on the ground or was taken earlier.
  virtual bool PickWeapon(int32_t /*playerID*/, int32_t /*netID*/,
                          std::function<void(int32_t weaponID)> /*picked*/) {
    return false;
  }
  // Replaces the box by the weapon that was in it.
  virtual void OpenWeaponBox(int32_t /*weaponID*/, int32_t /*netID*/) {}

  virtual int32_t GenerateNextMonsterPlayerID() { return 0; }
  virtual int32_t GenerateNextFuryIncReqID() { return 0; }
  virtual int32_t GenerateNextHitsIncReqID() { return 0; }
};

}  // namespace battle
