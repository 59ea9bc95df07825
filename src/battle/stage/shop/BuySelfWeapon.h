// One stand of a weapon store. Shows a weapon and tells this device's player its price. Scripts decide what
// it offers and who buys; none of it is simulated.
#pragma once

#include <optional>

#include "battle/fighters/Player.h"
#include "collision/VTColliderProxy.h"

namespace battle {

struct WeaponData;

struct StoreSlotData {
  static void Describe(engine::TypeBuilder<StoreSlotData>& type);
  int32_t weaponStoreSlotID = 0;
  int32_t weaponBuyCoin = 0;  // initial price
  float buyUpRatio = 0;       // fraction by which each purchase raises the price
  int32_t refreshTime = 0;    // seconds until another weapon is requested; 0 for never
  int32_t coolTime = 0;       // seconds from a purchase until the weapon is back
  void From(const TableRow& row);
};

class WeaponStoreSlotManager {
 public:
  static void Describe(engine::TypeBuilder<WeaponStoreSlotManager>& type);
  static void InitWeaponStoreSlotData(const engine::ScriptTable& lt);
  // Logs an error and returns null for an unknown id.
  static const StoreSlotData* GetStoreSlotData(int32_t weaponStoreSlotID);
  // Clears the table of StoreSlotData when the scripts restart.
  static void Clear();
};

class BuySelfWeapon final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<BuySelfWeapon>& type);

  int32_t weaponStoreSlotID = 0;
  engine::Ref<VTTransform> coliderTransform3D;  // the buy area
  engine::Ref<engine::Transform> createWeaponRoot;
  BaseFX refreshWeaponFX;
  BaseFX buyWeaponFX;
  BaseAudioInfo buyWeaponAudio;

  // True if this device's player can't buy here. The area stays enabled, as all clients simulate it.
  bool isHidden = false;
  int32_t curWeaponID = 0;  // 0 for none
  int32_t curCoinNum = 0;

  void InitStoreSlotData();
  void ShowWeapon() const;
  // Called by scripts to offer the weapon `weaponID`. With `onclick` the player has just bought it: raises
  // the price and shows it again after the cooldown.
  void RefreshWeapon(int32_t weaponID, bool onclick);
  void RevertCoinNum();

  void OnCreated() override;

 private:
  void OnArea(VTColliderProxy& other, Lockstep::Collision::ECollisionEvent type);
  engine::Routine Refresh();
  engine::Routine Restock(int32_t weaponID);
  void Show(const WeaponData& weapon);
  void Clear();
  void PlayFX(const BaseFX& fx);

  std::optional<StoreSlotData> storeSlotData_;  // copy of a table row, as scripts may fill the table again
  engine::Ref<Player> selfPlayer_;
  bool canBuy_ = false;       // the player was told that it can buy here
  int32_t lastWeaponID_ = 0;  // last weapon announced to the player
  float timer_ = 0;           // seconds since a weapon was shown
  int32_t generation_ = 0;
  BaseFX playingFX_;
};

}  // namespace battle
