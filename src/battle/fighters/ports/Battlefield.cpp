/*
 * Gives a battlefield without fighters its empty lists, and recognises this device's player.
 */
#include "battle/fighters/ports/Battlefield.h"

#include "battle/fighters/FightableCharacter.h"
#include "battle/fighters/Player.h"

namespace battle {

const std::vector<engine::Ref<FightableCharacter>>& Battlefield::GetFightableCharacters() const {
  // Static, because the caller gets a reference that must outlive the call.
  static const std::vector<engine::Ref<FightableCharacter>> nobody;
  return nobody;
}

const std::vector<engine::Ref<Player>>& Battlefield::GetRealPlayers() {
  static const std::vector<engine::Ref<Player>> nobody;
  return nobody;
}

// A matching id isn't enough: players that are only shown are refused, as is null.
bool Battlefield::IsSelfPlayer(const Player* player) const {
  return player && this != &current.Plain() && player->playerID() == battleValues.selfPlayerID &&
         !player->IsOnlyShown();
}

}  // namespace battle
