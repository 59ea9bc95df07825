// A weapon store. Gives players inside it a status effect, and lets this device's player shop. Scripts reach
// the stores of the scene through the manager.
#pragma once

#include "battle/stage/shop/BuySelfWeapon.h"
#include "core/ReadByTicks.h"

namespace battle {

// A store: its area, whom it serves, and what it sells.
class WeaponStoreNPC final : public engine::Component, public core::ReadByTicks {
 public:
  static void Describe(engine::TypeBuilder<WeaponStoreNPC>& type);

  int32_t weaponStoreID = 0;
  int32_t weaponStorePostionID = 0;  // this store's id, by which scripts drop a bought weapon here
  int32_t factionID = 0;             // faction that it serves; 0 for all
  std::string buffName;
  int32_t buffLevel = 0;

  std::vector<engine::Ref<BuySelfWeapon>> buySelfWeapons;
  engine::Ref<VTTransform> transform3D;

  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void OnArea(VTColliderProxy& other, Lockstep::Collision::ECollisionEvent type);
  void OnPlayerEnterWeaponStore(Player& player);
  void OnPlayerExitWeaponStore(Player& player);
};

// Finds the stores of a scene, for scripts.
class WeaponStoreNPCManager final : public engine::Component {
 public:
  using Slots = std::vector<engine::Ref<BuySelfWeapon>>;
  static void Describe(engine::TypeBuilder<WeaponStoreNPCManager>& type);
  static inline engine::Ref<WeaponStoreNPCManager> instance;
  // In the order in which they started. Searches return the last enabled store that matches.
  static inline std::vector<engine::Ref<WeaponStoreNPC>> weaponStoreNPCs;

  void AddWeaponstoreNPC(WeaponStoreNPC& npc) { weaponStoreNPCs.emplace_back(&npc); }
  static WeaponStoreNPC* GetWeaponStoreNPC(int32_t index);
  static Slots GetWeaponslots(int32_t faction);
  static void HideOtherWeaponSlot(int32_t faction);
  static void ShowSelfBuyWeapon(int32_t faction);
  static void RefreshSelfBuyWeapon(int32_t faction, int32_t weaponStoreSlotID, int32_t weaponID,
                                   bool onclick);
  static void RevertCoinNum(int32_t playerID);
  static void ShowAllWeaponSlot();

  void OnCreated() override { instance = this; }
};

}  // namespace battle
