// One stand of a weapon store: it shows a weapon, and tells this device's player what it costs. What it
// offers and who has bought it is up to the scripts; none of it is simulated.
#pragma once

#include <optional>

#include "battle/fighters/Player.h"
#include "collision/VTColliderProxy.h"

namespace battle {

struct WeaponData;

struct StoreSlotData {
  static void Describe(engine::TypeBuilder<StoreSlotData>& type);
  int32_t weaponStoreSlotID = 0;
  int32_t weaponBuyCoin = 0;  // price at first
  float buyUpRatio = 0;       // by which part it rises with each purchase
  int32_t refreshTime = 0;    // seconds after which it asks for another weapon
  int32_t coolTime = 0;       // seconds from a purchase until the weapon is back
  void From(const TableRow& row);
};

class WeaponStoreSlotManager {
 public:
  static void Describe(engine::TypeBuilder<WeaponStoreSlotManager>& type);
  static void InitWeaponStoreSlotData(const engine::ScriptTable& lt);
  // An unknown one is logged.
  static const StoreSlotData* GetStoreSlotData(int32_t weaponStoreSlotID);
  // Forgets the table, as when the scripts begin anew.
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

  // Where this player can't buy, nobody is told of it. The area itself stays, as all clients simulate it.
  bool isHidden = false;
  int32_t curWeaponID = 0;  // 0 for none
  int32_t curCoinNum = 0;

  void InitStoreSlotData();
  void ShowWeapon() const;
  // The scripts' answer: another weapon, or the one that was just bought.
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

  std::optional<StoreSlotData> storeSlotData_;  // its own, as scripts may fill the table anew
  engine::Ref<Player> selfPlayer_;
  int32_t lastWeaponID_ = 0;  // told last
  float timer_ = 0;           // seconds since a weapon was shown
  int32_t shows_ = 0;
  BaseFX playingFX_;
};

}  // namespace battle
