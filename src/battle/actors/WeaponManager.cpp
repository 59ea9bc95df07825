/*
 * A weapon passes through `PickWeapon` or `GetWeapon` to `EquipWeapon`, which chooses a slot, and
 * on to `EquipWeaponInSlot`, which has the player's model make the change. The steps share
 * `weaponCount` of the player, which is both the number of slots in use and the index of the next
 * free one. The caller's callback travels along and runs when the model reports that it is done,
 * or at once for an unknown weapon. Mounts take a shorter way, straight to the model.
 */
#include "battle/actors/WeaponManager.h"

#include "battle/actors/CharacterCustomization.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/MessengerEvents.h"
#include "core/ScriptChanges.h"
#include "core/ScriptTableAccess.h"
#include "engine/As.h"
#include "engine/base/Log.h"
#include "lockstep/loop/StepGuard.h"

namespace battle {

using CommonExtern::SafeCall;

namespace {

// Valid slots are 0 and 1.
constexpr int32_t kSlots = 2;

// Null for a null player too, so callers need to test only the model before they use either.
CharacterCustomization* ModelOf(const Player* player) {
  return player ? engine::As<CharacterCustomization>(player->customization()) : nullptr;
}

// Runs a script's callback. What follows has to happen on all clients, even if the script fails on one.
void Tell(const WeaponManager::Callback& callback) {
  GuardStep("A weapon's callback", [&] { SafeCall(callback); });
}

// Logs an unknown weapon and runs `callback`, so that scripts don't wait forever.
bool IsKnown(int32_t weaponID, const WeaponManager::Callback& callback) {
  if (WeaponDataManager::GetWeaponData(weaponID)) return true;
  engine::Log::Error("Cannot find weaponData weaponID:{0}", weaponID);
  Tell(callback);
  return false;
}

}  // namespace

void WeaponManager::Describe(engine::TypeBuilder<WeaponManager>& type) {
  core::AddScriptChange<&PickWeapon>(type, "PickWeapon");
  core::AddScriptChange<&GetWeapon>(type, "GetWeapon");
  // Scripts see this function and the next under one name. The first takes a player and a `netID`,
  // the second a player's ID and a slot.
  core::AddScriptChange<&EquipWeapon>(type, "EquipWeapon");
  core::AddScriptChange<&EquipWeaponInSlot>(type, "EquipWeapon");
  core::AddScriptChange<&ClearPlayerWeapons>(type, "ClearPlayerWeapons");
  core::AddScriptChange<&ChangeWeapon>(type, "ChangeWeapon");
  core::AddScriptChange<&OpenWeaponBox>(type, "OpenWeaponBox");
  core::AddScriptChange<&InitWeaponSkills>(type, "InitWeaponSkills");
  core::AddScriptChange<&FillPlayerWeaponAmmo>(type, "FillPlayerWeaponAmmo");
}

// ---- New weapons

void WeaponManager::PickWeapon(int32_t playerID, int32_t weaponID, int32_t netID, const Callback& callback) {
  // Equips the weapon that was really picked up, `pickedID`; `weaponID` matters only for the
  // fallback below. The lambda copies its values, so it doesn't depend on the caller's callback
  // staying alive.
  const bool liesThere = Battlefield::current->PickWeapon(playerID, netID, [=](int32_t pickedID) {
    engine::Log::Info("WeaponManager player:{0} PickWeapon weaponID {1}", playerID, pickedID);
    EquipWeapon(Battlefield::current->GetPlayer(playerID), pickedID, netID, callback);
  });
  if (!liesThere) GetWeapon(playerID, weaponID, netID, callback);
}

void WeaponManager::GetWeapon(int32_t playerID, int32_t weaponID, int32_t netID, const Callback& callback) {
  EquipWeapon(Battlefield::current->GetPlayer(playerID), weaponID, netID, callback);
  // Doesn't wait for the callback, so listeners must not take the model's change as finished.
  core::Messenger::Broadcast(MessengerEvents::ON_LEVELUP_GET_WEAPON, playerID, weaponID, netID);
}

void WeaponManager::EquipWeapon(Player* player, int32_t weaponID, int32_t netID, const Callback& callback) {
  if (!player || !IsKnown(weaponID, callback)) return;
  int32_t slot = 0;
  // A weapon with `netID` -1 always goes to slot 0, and a count of 2 stays 2. Others fill the next
  // slot: a count of 0 gives slot 0 and count 1, a count of 1 gives slot 1 and count 2, and a
  // count of 2 replaces slot 0 and stays 2.
  if (netID == -1) {
    player->weaponCount = std::max(player->weaponCount, 1);
  } else {
    slot = player->weaponCount;
    if (slot >= kSlots) slot = 0;
    player->weaponCount = std::min(player->weaponCount + 1, kSlots);
  }
  EquipWeaponInSlot(player->playerID(), weaponID, slot, callback);
}

// Raises the count to cover the slot but never lowers it: slot 1 with a count of 0 gives 2, so the
// next pickup goes to slot 0. A slot of 2 or more leaves the count alone.
void WeaponManager::EquipWeaponInSlot(int32_t playerID, int32_t weaponID, int32_t slot,
                                      const Callback& callback) {
  Player* const player = Battlefield::current->GetPlayer(playerID);
  CharacterCustomization* const model = ModelOf(player);
  if (!model || !IsKnown(weaponID, callback)) return;
  // Otherwise the next pickup would replace this weapon.
  if (slot < kSlots) player->weaponCount = std::max(player->weaponCount, slot + 1);
  // Holds the player by `Ref`, as the player may be gone when the model is done. The test comes
  // after `Tell` because the script's callback could end the player as well.
  model->ChangeWeapon(weaponID, slot, [player = engine::Ref<Player>(player), callback] {
    Tell(callback);
    if (!player) return;
    if (player->IsRobot() && player->robotAI()) player->robotAI()->ResetSkillData();
    player->OnGetWeapon();
  });
}

void WeaponManager::OpenWeaponBox(int32_t, int32_t weaponID, int32_t weaponNetID) {
  Battlefield::current->OpenWeaponBox(weaponID, weaponNetID);
}

// ---- Weapons in use

void WeaponManager::ClearPlayerWeapons(int32_t playerID) {
  Player* const player = Battlefield::current->GetPlayer(playerID);
  if (!player) return;
  // The next pickup starts at slot 0 again. This holds even for a player without a model.
  player->weaponCount = 0;
  if (CharacterCustomization* const model = ModelOf(player)) model->ClearWeapons();
  // A bot must not use a skill that it has lost.
  if (player->IsRobot() && player->robotAI()) player->robotAI()->ResetSkillData();
}

void WeaponManager::ChangeWeapon(int32_t playerID) {
  Player* const player = Battlefield::current->GetPlayer(playerID);
  CharacterCustomization* const model = ModelOf(player);
  if (!model) return;
  // The overload without arguments leaves the choice of the weapon to the model.
  model->ChangeWeapon();
}

void WeaponManager::InitWeaponSkills(int32_t playerID, int32_t weaponSlot) {
  const CharacterCustomization* const model = ModelOf(Battlefield::current->GetPlayer(playerID));
  // Both the model and the weapon in the slot may be missing; either way nothing happens.
  if (Weapon* const weapon = model ? model->GetWeapon(weaponSlot) : nullptr) weapon->InitSkills();
}

void WeaponManager::FillPlayerWeaponAmmo(int32_t playerID) {
  const Player* const player = Battlefield::current->GetPlayer(playerID);
  // Resets just the weapon that `weapon` points to, not those in other slots.
  if (player && player->weapon) player->weapon->Reset();
}

// ---- Mounts

void ScrollManager::Describe(engine::TypeBuilder<ScrollManager>& type) {
  core::AddScriptChange<&BuyMount>(type, "BuyMount");
  core::AddScriptChange<&CallMount>(type, "CallMount");
  core::AddScriptChange<&RefreshWeaponData>(type, "RefreshWeaponData");
  core::AddScriptChange<&InitScrollSkills>(type, "InitScrollSkills");
  type.StaticMethods<&SafeAction>();
}

void ScrollManager::BuyMount(int32_t playerID, int32_t scrollID, const Callback& callback) {
  if (auto* const model = ModelOf(Battlefield::current->GetPlayer(playerID))) {
    // Copies the callback for the time when the model is done. It needs no `Tell`, since no step
    // follows it here.
    model->ChangeScroll(scrollID, [callback] { SafeCall(callback); });
  }
}

void ScrollManager::CallMount(int32_t playerID) {
  const Player* const player = Battlefield::current->GetPlayer(playerID);
  // A player who is already mounted keeps the mount, and the call is ignored.
  if (!player || player->isMount) return;
  if (auto* const model = ModelOf(player)) model->CallMount();
}

void ScrollManager::RefreshWeaponData(int32_t playerID) {
  const Player* const player = Battlefield::current->GetPlayer(playerID);
  // Reading the player inside the branch is allowed, because a model is found only for a player
  // that exists.
  if (auto* const model = ModelOf(player)) model->RefreshWeaponsData(player->lastWeaponInfos);
}

void ScrollManager::InitScrollSkills(int32_t playerID) {
  const CharacterCustomization* const model = ModelOf(Battlefield::current->GetPlayer(playerID));
  if (Scroll* const scroll = model ? model->GetScroll() : nullptr) scroll->InitSkills();
}

void ScrollManager::SafeAction(const Callback& action) {
  SafeCall(action);
}

}  // namespace battle
