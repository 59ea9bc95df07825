/*
 * Runs weapons, and boxes holding weapons, that lie on the battlefield. Init copies the spawn
 * data, registers the object with the current battlefield and lifts it to its birth position. A
 * weapon then falls, looks for players each tick, and flies to its target once PickingWeapon has
 * been called. Arrival leads through OnPicked and PickWeapon to Release, which unregisters the
 * weapon and returns it to its pool. A box merely reports whether this device's player is near.
 */
#include "battle/pickups/DropWeapon.h"

#include "battle/data/GameLayer.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/MessengerEvents.h"
#include "engine/As.h"
#include "engine/base/Log.h"
#include "lockstep/loop/Tick.h"

namespace battle {

// ---- DropWeapon

void DropWeapon::Init(Character* dropping, const WeaponSpawnInfo& spawnInfo) {
  // A null dropper or one that is not a Player gives buyer 0, which GetInTriggerPlayer takes as no
  // preference.
  const auto* const buyer = engine::As<Player>(dropping);
  dropCha = dropping;
  buyPlayerID = buyer ? buyer->playerID() : 0;
  isDropItem = true;
  BeginFlight();
  spawnerInfo = spawnInfo;
  weaponID = spawnInfo.weaponID;
  // Must be set before AddDropWeapon, because the room files weapons by this type and ignores
  // None.
  weaponType = EWeaponType::KillWeapon;
  const WeaponData* const data = WeaponDataManager::GetWeaponData(weaponID);
  detectionRadius = data && data->pickRadius > LFloat::zero ? data->pickRadius : LFloat::one;
  Battlefield::current->AddDropWeapon(*this);
  SetBornPosition();
}

// Only records the request; UpdateWeapon moves the weapon and OnPicked runs the callback. A second
// call replaces the first one's player and callback.
void DropWeapon::PickingWeapon(int32_t playerID, std::function<void()> picked) {
  isBeingPicked_ = true;
  pickerID_ = playerID;
  onPicked_ = std::move(picked);
}

void DropWeapon::OnFixedUpdate() {
  // A falling weapon detects nobody, and dropTime_ stands still, so the buyer's reserved time
  // starts after landing.
  if (IsFalling()) return Fall();
  FlyingPickup::OnFixedUpdate();
  if (!isRelease && WeaponDataManager::GetWeaponData(weaponID)) UpdateWeapon();
}

void DropWeapon::UpdateWeapon() {
  dropTime_ += kTick;
  if (isBeingPicked_ && !Battlefield::current->GetPlayer(pickerID_)) {
    // The picker has left the match: offer the weapon to the others again.
    isBeingPicked_ = isPlayerDetected = false;
    onPicked_ = nullptr;
    pickingTarget = nullptr;
  }
  // Read after the reset above: when the picker has left, this is false, and a player found in
  // this same tick is announced anew.
  const bool wasDetected = isPlayerDetected;
  if (wasDetected && isBeingPicked_) {
    if (!pickingTarget) {
      // The picker's object is gone: offer the weapon again.
      isPlayerDetected = false;
    } else if (Fly(*pickingTarget)) {
      OnPicked();
    }
    return;
  }
  // During the reserved time the buyer wins over nearer players; afterwards the nearest one does.
  Player* const player = GetInTriggerPlayer(detectionRadius, true, IsReserved() ? buyPlayerID : 0);
  isPlayerDetected = player != nullptr;
  // The buyer of a reserved weapon is told although somebody else came first.
  const bool wasBuyerNear =
      std::exchange(isBuyerNear_, player && IsReserved() && player->playerID() == buyPlayerID);
  // Announces changes, not presence. If a stranger arrives in tick 10 and the buyer in tick 20 of
  // the reserved time, OnPlayerNear runs in those two ticks and not in between.
  if (player && (!wasDetected || (isBuyerNear_ && !wasBuyerNear))) return OnPlayerNear(*player);
  if (player || !wasDetected) return;
  const auto left = std::exchange(pickingTarget, {});
  if (!left || !left->isSelf()) return;
  engine::Log::Info("self player leave weapon area");
  core::Messenger::Broadcast(MessengerEvents::ON_SELF_CANNOT_PICK_WEAPON, left->playerID(), weaponID,
                             GetNetWorkID());
}

void DropWeapon::OnPlayerNear(Player& player) {
  // Stored even for a player who can't take the weapon yet, so that UpdateWeapon knows later who
  // has left.
  pickingTarget = &player;
  const int32_t nearID = player.playerID();
  if (IsReservedFrom(nearID)) return;
  if (player.isSelf()) {
    engine::Log::Info("self player enter weapon area");
    core::Messenger::Broadcast(MessengerEvents::ON_SELF_CAN_PICK_WEAPON, nearID, weaponID, GetNetWorkID(),
                               (BuyPlayerGetTime - dropTime_).ToFloat());
  }
  core::Messenger::Broadcast(MessengerEvents::ON_AUTO_PICK_WEAPON, nearID, weaponID, GetNetWorkID());
}

void DropWeapon::OnPicked() {
  if (isPicked || !pickingTarget) return;
  Player& picker = *pickingTarget;
  if (picker.isSelf()) {
    core::Messenger::Broadcast(MessengerEvents::ON_SELF_CANNOT_PICK_WEAPON, picker.playerID(), weaponID,
                               GetNetWorkID());
  }
  // Taken out of the member first, because PickWeapon releases the weapon to its pool and the
  // callback runs after that.
  const std::function<void()> picked = std::exchange(onPicked_, {});
  isPicked = true;
  isPlayerDetected = isBeingPicked_ = false;
  pickingTarget = nullptr;
  PickWeapon(picker);
  if (picked) picked();
}

void DropWeapon::OnReceiveCustomRoomMessage(int32_t pickerID, int32_t netID) {
  if (netID != GetNetWorkID()) return;
  // Missing data keeps the weapon on the ground while the picker is in the match; without the
  // picker it is released anyway.
  if (Battlefield::current->GetPlayer(pickerID) && !WeaponDataManager::GetWeaponData(weaponID)) {
    return engine::Log::Error("No Weapon data  [{0}]", weaponID);
  }
  Release();
}

void DropWeapon::Release() {
  if (isRelease) return;
  Battlefield::current->RemoveDropWeapon(*this);
  spawnerInfo.networkID = 0;
  Leave(PoolKey::WEAPON);
}

void DropWeapon::Describe(engine::TypeBuilder<DropWeapon>& type) {
  type.Base<FlyingPickup>();
}

// ---- DropWeaponBox

void DropWeaponBox::Init(Character* dropping, const WeaponSpawnInfo& spawnInfo) {
  dropCha = dropping;
  isDropItem = true;
  BeginFlight();
  spawnerInfo = spawnInfo;
  weaponID = spawnInfo.weaponID;
  // A box without weapon data is not registered, so the room's look-ups don't find it.
  if (const WeaponData* const data = WeaponDataManager::GetWeaponData(weaponID)) {
    detectionRadius = data->pickRadius > LFloat::zero ? data->pickRadius : LFloat::one;
    Battlefield::current->AddDropWeaponBox(*this);
  }
  SetBornPosition();
}

void DropWeaponBox::OnFixedUpdate() {
  FlyingPickup::OnFixedUpdate();
  if (isRelease || !WeaponDataManager::GetWeaponData(weaponID)) return;
  // Yields just the nearest player, so this device's player is not reported while somebody else is
  // nearer.
  Player* const player = GetInTriggerPlayer(detectionRadius, true);
  isPlayerDetected = player != nullptr;
  const bool isSelf = player && player->isSelf();
  if (isSelf) pickingTarget = player;
  TellSelfPlayer(isSelf);
}

void DropWeaponBox::TellSelfPlayer(bool canPick) {
  // Lets only changes through: the calls false, true, true, false on a new box send two messages,
  // at the second and the fourth call.
  if (std::exchange(isSelfPlayerDetected_, canPick) == canPick) return;
  const int32_t selfID = pickingTarget ? pickingTarget->playerID() : 0;
  core::Messenger::Broadcast(
      canPick ? MessengerEvents::ON_SELF_CAN_PICK_WEAPONBOX : MessengerEvents::ON_SELF_CANNOT_PICK_WEAPONBOX,
      selfID, weaponID, GetNetWorkID());
}

void DropWeaponBox::Release() {
  if (isRelease) return;
  Battlefield::current->RemoveDropWeaponBox(*this);
  // Has to come before the network ID is cleared, since the message carries that ID.
  TellSelfPlayer(false);
  spawnerInfo.networkID = 0;
  Leave(PoolKey::WEAPONBOX);
}

void DropWeaponBox::Describe(engine::TypeBuilder<DropWeaponBox>& type) {
  type.Base<FlyingPickup>();
}

}  // namespace battle
