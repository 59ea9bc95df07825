// What a fighter asks of the battle around it: who else is there, and what appears or goes. The room fills
// it. Outside a battle every question has the answer "nothing".
#pragma once

#include <functional>

#include "battle/data/PuppetData.h"
#include "battle/data/SpawnInfo.h"
#include "engine/SceneObject.h"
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
  // The current room, or one in which there is nothing.
  static Battlefield& Get() { return current ? *current : none; }
  static inline Battlefield* current = nullptr;

  virtual ~Battlefield() = default;

  // Its state.
  virtual bool IsInBattleRoom() const { return false; }
  virtual bool isBattleEnded() const { return false; }
  // Matches with other people take it for done: each device loads at its own pace.
  virtual bool isLoadingCompleted() const { return true; }
  virtual bool isMinimapEnabled() const { return false; }
  virtual bool isFullMapBattle() const { return false; }
  // Seconds; what tests of the stage's time read.
  virtual LFloat stageTime() const { return LFloat::zero; }

  // Who is there, in the order in which every client walks them. Walk a copy where a call may add or remove.
  virtual const std::vector<engine::Ref<FightableCharacter>>& GetFightableCharacters() const;
  // Players, bots among them, but no monsters. The list is reused by the next call.
  virtual const std::vector<engine::Ref<Player>>& GetRealPlayers();
  virtual Player* GetPlayer(int32_t /*playerID*/) const { return nullptr; }
  virtual Character* GetCharacterByNetworkID(int32_t /*networkID*/) const { return nullptr; }
  // For a copy of a template, before it is set up and added: gives it a name of its own.
  virtual void NameSpawned(engine::SceneObject& /*object*/) {}
  virtual void AddCharacter(Character& /*character*/) {}
  // A scene that developers try fighters in: they enter the room by themselves.
  virtual bool IsTestScene() const { return false; }
  virtual void RemoveCharacter(Character& /*character*/) {}
  virtual void AddGrass(CloakGrass& /*grass*/) {}

  // On the ground, of one kind or, with 0, of all; in the order in which every client walks them.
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
  bool IsSelfPlayer(const Player* player) const;
  virtual bool IsInSelfTeamEyeSight(int32_t /*networkID*/) const { return false; }

  // Counted: as many unlocks as locks set the AI free.
  virtual void LockAllCharactersAI() {}
  virtual void UnlockAllCharactersAI() {}

  // Projectiles.
  virtual void AddProjectileObject(GameplayObject& /*projectile*/) {}
  virtual void DestoryProjectileReal(engine::SceneObject& /*projectile*/) {}

  // Keeps the object's pose in the world. Without a name it goes below the room itself.
  virtual void AttachToScene(engine::SceneObject& /*object*/, std::string_view /*parentName*/ = {}) {}
  // Appends those that are found, in the order of the names.
  virtual void FindSceneObjects(std::span<const std::string> /*objectNames*/,
                                std::vector<engine::SceneObject*>& /*objects*/, bool /*activeOnly*/) const {}

  // Puppets.
  virtual void FindPuppets(const PuppetCheckCondition& /*condition*/, FightableCharacter& /*owner*/,
                           std::vector<FightableCharacter*>& /*puppets*/) const {}
  virtual bool CheckPuppets(const PuppetCheckCondition& /*condition*/, FightableCharacter& /*owner*/) const {
    return false;
  }

  // What fighters leave behind.
  virtual void MonsterDropFood(FightableCharacter& /*monster*/, std::span<const FoodSpawnInfo> /*foods*/,
                               const LVector3& /*position*/) {}
  virtual void MonsterDropWeapon(FightableCharacter& /*monster*/,
                                 std::span<const WeaponSpawnInfo> /*weapons*/, const LVector3& /*position*/) {
  }
  virtual void SpawnFood(const FoodSpawnInfo& /*info*/, const LVector3& /*position*/) {}
  virtual void SpawnWeapon(const WeaponSpawnInfo& /*info*/, const LVector3& /*position*/,
                           Character* /*dropping*/) {}
  virtual void DropRoomRewards(const RoomRewardData& /*data*/, engine::Vector3 /*position*/) {}
  // The food of a rune appears where the player took it, even if he rides a mount by then.
  virtual void OnRuneTaken(int32_t /*playerID*/, const LVector3& /*position*/) {}
  // How often and how soon a bot uses its secret skill.
  virtual void SetSecretData(Player& /*player*/) {}

  // Has a player change to its other weapon.
  virtual void ChangeWeapon(int32_t /*playerID*/) {}
  // Lets a weapon fly from the ground to whom it is meant for; `picked` gets its id when it is there. False
  // when no weapon has that network id.
  virtual bool PickWeapon(int32_t /*playerID*/, int32_t /*netID*/,
                          std::function<void(int32_t weaponID)> /*picked*/) {
    return false;
  }
  // In place of the box lies what was in it.
  virtual void OpenWeaponBox(int32_t /*weaponID*/, int32_t /*netID*/) {}

  virtual int32_t GenerateNextMonsterPlayerID() { return 0; }
  virtual int32_t GenerateNextFuryIncReqID() { return 0; }
  virtual int32_t GenerateNextHitsIncReqID() { return 0; }

 private:
  static Battlefield none;
};

}  // namespace battle
