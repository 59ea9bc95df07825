/*
 * Supplies the answers for a battle in which nobody takes part: both list getters return empty
 * vectors. These are local statics, so the returned references stay valid after the call.
 */
#include "battle/fighters/ports/World.h"

#include "battle/fighters/FightableCharacter.h"
#include "battle/fighters/Player.h"

namespace battle {

World World::none;

const std::vector<engine::Ref<FightableCharacter>>& World::GetFightableCharacters() const {
  static const std::vector<engine::Ref<FightableCharacter>> nobody;
  return nobody;
}

const std::vector<engine::Ref<Player>>& World::GetRealPlayers() {
  static const std::vector<engine::Ref<Player>> nobody;
  return nobody;
}

bool World::IsSelfPlayer(const Player* player) const {
  return player && this != &none && player->playerID() == battleValues.selfPlayerID;
}

}  // namespace battle
