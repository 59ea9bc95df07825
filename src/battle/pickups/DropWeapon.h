// A weapon on the ground. Announces players who come near, and flies to the one who picks it up.
#pragma once

#include "battle/data/EquipData.h"
#include "battle/data/SpawnInfo.h"
#include "battle/pickups/FlyingPickup.h"

namespace battle {

class DropWeapon final : public FlyingPickup {
 public:
  static void Describe(engine::TypeBuilder<DropWeapon>& type);
  // Seconds for which only its buyer may take a bought weapon.
  static constexpr LFloat BuyPlayerGetTime = LFloat::FromRaw(50000);

  EWeaponType weaponType = EWeaponType::None;
  int32_t buyPlayerID = 0;
  int32_t weaponID = 0;
  WeaponSpawnInfo spawnerInfo;

  // Whether the player can't take the weapon yet.
  bool IsReservedFrom(int32_t playerID) const { return IsReserved() && playerID != buyPlayerID; }

  void Init(Character* dropping, const WeaponSpawnInfo& spawnInfo);
  void InitOnRuneDrop(const WeaponSpawnInfo& spawnInfo) { Init(nullptr, spawnInfo); }

  // Runs `picked` when the weapon has arrived, but not if the player has left the match.
  void PickingWeapon(int32_t playerID, std::function<void()> picked);
  void PickWeapon(Player& player) { OnReceiveCustomRoomMessage(player.playerID(), GetNetWorkID()); }
  void OnReceiveCustomRoomMessage(int32_t pickerID, int32_t netID);
  void Release();
  int32_t GetNetWorkID() const override { return spawnerInfo.networkID; }

  void OnFixedUpdate() override;

 private:
  bool IsReserved() const { return dropTime_ < BuyPlayerGetTime; }
  void UpdateWeapon();
  void OnPlayerNear(Player& player);
  void OnPicked();

  bool isBeingPicked_ = false;
  int32_t pickerID_ = 0;  // the player to whom the weapon flies
  std::function<void()> onPicked_;
  LFloat dropTime_;           // seconds on the ground
  bool isBuyerNear_ = false;  // false once the weapon is no longer reserved
};

// A closed box with a weapon. Tells this device's player when it is near; scripts open it.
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
  // Tells the scripts when this device's player begins or ceases to be near.
  void TellSelfPlayer(bool canPick);

  bool isSelfPlayerDetected_ = false;
};

}  // namespace battle
