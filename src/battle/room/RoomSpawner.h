// Spawns objects during a battle: puppets that fighters call, and food, rewards and weapons on the ground.
// `Room` derives from this class, which implements a part of `Battlefield` for it.
#pragma once

#include "battle/data/SpawnInfo.h"
#include "battle/room/RoomRegistry.h"

namespace battle {

struct PuppetCheckCondition;
struct PuppetData;
struct PuppetInfo;
struct PuppetRequestData;

class RoomSpawner : public RoomRegistry {
 public:
  // ---- Puppets
  // Returns the puppet's position and direction.
  using CalculateTransform = engine::Delegate<std::vector<engine::Vector3>()>;
  // Returns the message with which scripts ask the server for a puppet. Call it in a tick, so that all
  // clients count the same number of puppets still to come for `requestID`.
  engine::Json RequestPuppet(const PuppetInfo& info, int32_t requestID, FightableCharacter& owner,
                             const engine::Delegate<int32_t()>& getTargetID,
                             const CalculateTransform& calculateTransform, int32_t ownerBuffLevel);
  void OnReceivePuppetRequest(const engine::ScriptTable& data);
  void FindPuppets(const PuppetCheckCondition& condition, FightableCharacter& self,
                   std::vector<FightableCharacter*>& puppets) const override;
  bool CheckPuppets(const PuppetCheckCondition& condition, FightableCharacter& self) const override;
  static void DestroyAllPuppet();

  // ---- Food
  void DropPlayerFood(const engine::ScriptTable& data) const;
  void OnRuneTaken(int32_t playerID, const LVector3& position) override {
    lastGetRunePos_[playerID] = position;
  }
  LVector3 GetRunePosition(int32_t playerID) const override {
    const auto taken = lastGetRunePos_.find(playerID);
    return taken == lastGetRunePos_.end() ? LVector3::zero : taken->second;
  }
  void DropRuneFood(const engine::ScriptTable& data) const;
  void SpawnFood(const FoodSpawnInfo& info, const LVector3& position) override {
    PlaceFood(info, position, nullptr, true);
  }
  void MonsterDropFood(FightableCharacter& monster, std::span<const FoodSpawnInfo> foodInfos,
                       const LVector3& position) override {
    for (const FoodSpawnInfo& info : foodInfos) PlaceFood(info, position, &monster, false);
  }

  // ---- Rewards and weapons
  void DropRoomRewards(const RoomRewardData& data, engine::Vector3 position) override;
  void DropPlayerWeapon(const engine::ScriptTable& data);
  void MonsterDropWeapon(FightableCharacter& monster, std::span<const WeaponSpawnInfo> weaponInfos,
                         const LVector3& position) override;
  void SpawnWeapon(const WeaponSpawnInfo& info, const LVector3& position, Character* dropping) override;
  void OpenWeaponBox(int32_t weaponID, int32_t netID) override;

 protected:
  RoomSpawner() = default;

 private:
  // Spawns food at `position`. Skips food without a network id unless `create` is set.
  static void PlaceFood(const FoodSpawnInfo& info, const LVector3& position, Character* dropping,
                        bool create);
  void SetUpPuppet(engine::SceneObject& object, const PuppetRequestData& request, const PuppetData& data,
                   FightableCharacter& requester);

  std::map<int32_t, int32_t> puppetsMap_;  // puppets not yet spawned, by request id

  // where each player took a rune. By player id: the player's object may change before the food comes.
  std::map<int32_t, LVector3> lastGetRunePos_;
};

}  // namespace battle
