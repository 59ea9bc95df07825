/*
 * Carries out what happens to players as they are born, die, revive, change form or charge an
 * attack. The birthplace that a placer returns is kept in playersBorn_ by player ID; it marks the
 * player as placed and is where OnPlayerRelive sends the player back to, unless a random place
 * replaces it. Players are looked up in the registry by ID, and an unknown ID is ignored.
 * SetPlacers has to come before PlacePlayer, which otherwise finds no placer and records nothing.
 */
#include "battle/room/RoomPlayers.h"

#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/Weapon.h"
#include "battle/fighters/ports/LocalControls.h"
#include "battle/fighters/ports/MainCamera.h"

namespace battle {

void RoomPlayers::PlacePlayer(Player& player) {
  if (playersBorn_.contains(player.playerID())) return;
  for (const auto& placer : roomPlayerPlacers_) {
    // The first active placer that accepts the player wins, so the order of the placers matters.
    // If none does, nothing is recorded and a later call tries again.
    const auto born = IsActiveInMatch(placer) ? placer->Execute(player) : std::nullopt;
    if (!born) continue;
    playersBorn_[player.playerID()] = *born;
    return;
  }
}

void RoomPlayers::RelivePlayer(int32_t playerID) {
  Player* const player = registry_.GetPlayer(playerID);
  if (player && player->isDead && !player->playerData.isMonster) player->RelivePlayer(false);
}

void RoomPlayers::ReliveAllPlayers() {
  // Walks a copy of the list, so the loop stays valid even if a revival changes the registry's
  // players.
  for (const auto& player : RefList<Player>(registry_.GetPlayers())) {
    if (player && player->isDead && !player->playerData.isMonster) player->RelivePlayer(false);
  }
}

void RoomPlayers::OnPlayerDead(const Player& player) const {
  // Only the death of this device's own player moves the camera, to the first living player in the
  // list that is not a monster. With nobody left alive it stays where it is.
  if (!player.isSelf() || !status_.autoSwitchCameraToPlayer || !MainCamera::current) return;
  for (const auto& other : registry_.GetPlayers()) {
    if (other && !other->playerData.isMonster && !other->isDead) {
      return MainCamera::current->SetFollowTarget(*other);
    }
  }
}

void RoomPlayers::OnPlayerRelive(int32_t playerID) {
  Player* const player = registry_.GetPlayer(playerID);
  const Player* const self = registry_.GetPlayer(battleValues.selfPlayerID);
  const bool follows = status_.autoSwitchCameraToPlayer || status_.autoSwitchCameraToMonster;
  // Another player's revival attracts the camera only while the own player is dead, so a living
  // player never loses their view to it.
  if (follows && MainCamera::current && player && (player->isSelf() || (self && self->isDead))) {
    MainCamera::current->SetFollowTarget(*player);
  }
  for (const auto& placer : roomPlayerPlacers_) {
    if (!IsActiveInMatch(placer) || !placer->randomBornPoint || (player && !placer->Serves(*player)))
      continue;
    // The loop doesn't stop at the first success: each matching placer draws its random number,
    // and the last one with a free place decides. If none has one, the earlier birthplace stays in
    // force.
    if (const auto born = placer->RandomBornPoint(playerID)) playersBorn_[playerID] = *born;
  }
  const auto born = playersBorn_.find(playerID);
  if (!player || born == playersBorn_.end() || !player->moveAgent()) return;
  player->moveAgent()->Teleport(born->second.position);
  player->moveAgent()->LookTo(born->second.forward);
}

void RoomPlayers::SavePlayerState(int32_t playerID) {
  if (Player* const player = registry_.GetPlayer(playerID)) savePlayers_.Save(*player);
}

void RoomPlayers::ResetPlayerState(int32_t playerID) {
  if (Player* const player = registry_.GetPlayer(playerID)) savePlayers_.Restore(*player);
}

void RoomPlayers::BeginCharge(int32_t playerID) const {
  Player* const player = registry_.GetPlayer(playerID);
  AIBehaviors* const machine = player ? player->fsm() : nullptr;
  BaseState* const state = machine ? machine->GetStateByName("StoragePre") : nullptr;
  // The message that begins a charge may arrive late: the player may have released the key, changed the
  // weapon, been hit or died.
  const Weapon* const weapon = player ? player->weapon.Get() : nullptr;
  const bool canCharge = weapon && player->equipObj == weapon && weapon->GetStorageAttackData();
  const StateKind now = KindOf(machine ? machine->GetCurrentState() : nullptr);
  const bool isFree = now == StateKind::Idle || now == StateKind::Run || now == StateKind::Attack;
  // Without a machine, the state is null, so the call ends here and the pointer is not used below.
  // The test of `state` comes first, as it also covers a missing player.
  if (!state || player->isDead || !canCharge || !isFree || !player->GetInputManager().IsAttackHeld()) {
    return;
  }
  machine->ChangeActiveState(state, nullptr);
  if (player->isSelf() && LocalControls::current) LocalControls::current->AllowStorageRotate();
}

void RoomPlayers::TurnCharge(int32_t playerID, const engine::Json& direction) const {
  Player* const player = registry_.GetPlayer(playerID);
  if (!player || !player->moveAgent()) return;
  // Components of a unit direction, times 10,000. Clamped, as peers may send anything.
  const auto read = [&](const char* name) {
    return LFloat(std::clamp<int64_t>(direction[name].ToInt64(), -10000, 10000));
  };
  player->moveAgent()->LookTo({read("dirX"), LFloat::zero, read("dirZ")});
}

}  // namespace battle
