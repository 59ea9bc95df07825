// Gives weapons and mounts to players for scripts. Does nothing for an unknown player.
#pragma once

#include "battle/fighters/Player.h"

namespace battle {

class WeaponManager {
 public:
  using Callback = engine::Delegate<void()>;
  static void Describe(engine::TypeBuilder<WeaponManager>& type);

  // PickWeapon takes the weapon from the ground or, if it isn't there, calls GetWeapon, which creates one.
  static void PickWeapon(int32_t playerID, int32_t weaponID, int32_t netID, const Callback& callback);
  static void GetWeapon(int32_t playerID, int32_t weaponID, int32_t netID, const Callback& callback);
  // `netID` is -1 for a weapon that never lay on the ground.
  static void EquipWeapon(Player* player, int32_t weaponID, int32_t netID, const Callback& callback);
  static void EquipWeaponInSlot(int32_t playerID, int32_t weaponID, int32_t slot, const Callback& callback);
  static void ClearPlayerWeapons(int32_t playerID);
  static void ChangeWeapon(int32_t playerID);
  static void OpenWeaponBox(int32_t playerID, int32_t weaponID, int32_t weaponNetID);
  static void InitWeaponSkills(int32_t playerID, int32_t weaponSlot);
  static void FillPlayerWeaponAmmo(int32_t playerID);
};

class ScrollManager {
 public:
  using Callback = engine::Delegate<void()>;
  static void Describe(engine::TypeBuilder<ScrollManager>& type);

  static void BuyMount(int32_t playerID, int32_t scrollID, const Callback& callback);
  static void CallMount(int32_t playerID);
  // Gives the player's weapons the ammunition that they had before the player mounted.
  static void RefreshWeaponData(int32_t playerID);
  static void InitScrollSkills(int32_t playerID);
  static void SafeAction(const Callback& action);
};

}  // namespace battle
