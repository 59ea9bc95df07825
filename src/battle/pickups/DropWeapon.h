// A weapon on the ground. It tells who comes near; whoever then picks it up gets it once it has flown there.
#pragma once

#include "battle/data/EquipData.h"
#include "battle/data/SpawnInfo.h"
#include "battle/pickups/FlyingPickup.h"

namespace battle {

class DropWeapon final : public FlyingPickup {
 public:
  static void Describe(engine::TypeBuilder<DropWeapon>& type);
  // Seconds in which only the buyer may take it.
  static constexpr LFloat BuyPlayerGetTime = LFloat::FromRaw(50000);

  EWeaponType weaponType = EWeaponType::None;
  int32_t buyPlayerID = 0;
  int32_t weaponID = 0;
  WeaponSpawnInfo spawnerInfo;

  void Init(Character* dropping, const WeaponSpawnInfo& spawnInfo);
  void InitOnRuneDrop(const WeaponSpawnInfo& spawnInfo) { Init(nullptr, spawnInfo); }

  // `picked` runs on arrival, and never once that player has left the match.
  void PickingWeapon(int32_t playerID, std::function<void()> picked);
  void PickWeapon(Player& player) { OnReceiveCustomRoomMessage(player.playerID(), GetNetWorkID()); }
  void OnReceiveCustomRoomMessage(int32_t pickerID, int32_t netID);
  void Release();
  int32_t GetNetWorkID() const override { return spawnerInfo.networkID; }

  void OnFixedUpdate() override;

 private:
  void UpdateWeapon();
  void OnPlayerNear(Player& player);
  void OnPicked();

  bool isBeingPicked_ = false;
  int32_t pickerID_ = 0;  // the player who gets it on arrival
  std::function<void()> onPicked_;
  LFloat dropTime_;  // seconds on the ground
};

// A closed box with a weapon in it. It tells this device's player how near it is, and is opened from outside.
class DropWeaponBox final : public FlyingPickup {
 public:
  static void Describe(engine::TypeBuilder<DropWeaponBox>& type);

  int32_t weaponID = 0;
  WeaponSpawnInfo spawnerInfo;

  void Init(Character* dropping, const WeaponSpawnInfo& spawnInfo);
  void Release();
  int32_t GetNetWorkID() const override { return spawnerInfo.networkID; }

  void OnFixedUpdate() override;

 private:
  bool isSelfPlayerDetected_ = false;
};

}  // namespace battle
