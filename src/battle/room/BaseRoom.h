// The registry of a battle: everybody and everything in it, in the order in which all clients walk them. It
// gathers its scene below itself, steps the projectiles and locks the AI of all characters together.
#pragma once

#include <map>
#include <set>

#include "battle/fighters/CloakGrass.h"
#include "battle/fighters/ports/Battlefield.h"
#include "battle/pickups/DropWeapon.h"
#include "battle/pickups/Food.h"
#include "battle/room/CaptureCenter.h"
#include "engine/SceneObject.h"

namespace battle {

class Monster;

class BaseRoom : public engine::Component, public Battlefield, public Battle {
 public:
  static constexpr const char* RICHAI_TARGET_GROUP = "RichAITargetGroup";
  static constexpr const char* SCENE_MUSIC = "SceneMusic";
  static constexpr const char* SCENE_CAMERA = "SceneCamera";
  static constexpr const char* SCENE_CAMERA_TARGET = "SceneCameraTarget";

  static void Describe(engine::TypeBuilder<BaseRoom>& type);
  static inline engine::Ref<BaseRoom> current;

  template <class T>
  using Refs = std::vector<engine::Ref<T>>;

  // ---- The scene
  engine::Transform& GetSceneRoot() const { return GetTransform(); }
  engine::SceneObject& AddRoomObject(std::string name);
  void AttachToScene(engine::SceneObject& object, std::string_view parentName = {}) override;
  // The first of that name, inactive ones included.
  virtual engine::SceneObject* FindSceneObject(std::string_view name) const;
  void FindSceneObjects(std::span<const std::string> objectNames, std::vector<engine::SceneObject*>& objects,
                        bool activeOnly) const override;
  void InitSceneCamera();
  virtual engine::SceneObject* GetCameraObject() const;

  // ---- Characters
  void NameSpawned(engine::SceneObject& object) override;
  void AddCharacter(Character& character) override;
  void RemoveCharacter(Character& character) override;
  Character* GetCharacter(const std::string& name) const;
  Character* GetCharacterByNetworkID(int32_t networkID) const override;
  const Refs<FightableCharacter>& GetFightableCharacters() const override { return fightableCharacters_; }

  // ---- Players
  Player* GetPlayer(int32_t playerID) const override;
  void RelivePlayer(int32_t playerID);
  void ReliveAllPlayers();
  const Refs<Player>& GetRealPlayers() override;
  int32_t GetRealPlayerCount() const override;
  int32_t GetPlayerIndex(int32_t playerID);
  bool IsInSelfTeamEyeSight(int32_t networkID) const override;

  // ---- Monsters
  Monster* GetMonsterGroupHead(int32_t groupID) const;
  bool IsMonsterGroupHead(int32_t groupID, int32_t groupIndex) const;
  // The one ahead of that place in the group.
  Monster* GetTargetMonster(int32_t groupID, int32_t groupIndex) const;
  // Of the first one on that side; 0 without one.
  float GetMonsterHpRatioByFaction(int32_t faction) const;
  float GetMonsterHpByFaction(int32_t faction) const;

  // ---- AI
  void LockAllCharactersAI() override { ChangeLocks(true); }
  void UnlockAllCharactersAI() override { ChangeLocks(false); }
  bool IsLockingCharactersAI() const { return lockingTimes_ > 0; }

  // ---- Projectiles
  void AddProjectileObject(GameplayObject& projectile) override;
  void DestoryProjectileReal(engine::SceneObject& projectile) override;

  // ---- Pickups, grass, the capture point
  void AddFood(Food& food) override;
  void RemoveFood(Food& food) override;
  // Each type's own list.
  void SortFoods(const std::function<bool(Food&, Food&)>& isBefore);
  void GetFoods(int32_t foodType, std::vector<Pickup*>& found) const override;
  Food* GetFood(int32_t networkID) const;
  void AddDropWeapon(DropWeapon& weapon) override;
  void RemoveDropWeapon(DropWeapon& weapon) override;
  void GetWeapons(int32_t weaponType, std::vector<Pickup*>& found) const override;
  DropWeapon* GetWeapon(int32_t networkID) const;
  bool PickWeapon(int32_t netID, std::function<void(int32_t weaponID)> picked) override;
  void OpenWeaponBox(int32_t weaponID, int32_t netID) override;
  void AddDropWeaponBox(DropWeaponBox& box) override;
  void RemoveDropWeaponBox(DropWeaponBox& box) override { std::erase(allWeaponBoxList_, &box); }
  DropWeaponBox* GetWeaponBox(int32_t weaponID, int32_t weaponNetID) const;
  void AddGrass(CloakGrass& grass) override { grasses_.emplace_back(&grass); }
  // Those that are switched on.
  std::vector<CloakGrass*> GetGrasses() const;
  engine::Transform* GetGrassTarget(std::string_view name) const;
  void AddCaptureCenter(CaptureCenter& center);
  // The newest of those that are switched on.
  CaptureCenter* GetCaptureCenter() const;

  // ---- The tick
  bool ApplyInputs(int32_t playerID, std::span<const LockstepInput> inputs) override;
  void OnFixedUpdate() override;
  void GetObjects(BattleList list, std::vector<BattleObjectRef>& objects) const override;

  bool isLoadingCompleted() const override { return loadingCompleted; }

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 protected:
  BaseRoom() = default;
  virtual void OnAddCharacter(Character& character);
  virtual void OnLoadingTasksAllDone();
  // From the first load on the names of what appears count from 1.
  void ResetNames() { spawned_ = 0; }
  // The same order on every client, whoever came first.
  void SortAll();

  bool loadingCompleted = false;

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

  void ChangeLocks(bool lock);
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
  std::set<int32_t> takenWeapons_;  // from the ground, by network id
  int32_t lockingTimes_ = 0;
  int32_t spawned_ = 0;
};

}  // namespace battle
