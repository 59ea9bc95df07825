/*
 * Adds a weapon refill to the base state's PreAction, whose answer it returns unchanged.
 */
#include "battle/combat/CharacterRecoverAmmoState.h"

#include "battle/fighters/Player.h"
#include "battle/fighters/Weapon.h"

namespace battle {

void CharacterRecoverAmmoState::Describe(engine::TypeBuilder<CharacterRecoverAmmoState>& type) {
  using Self = CharacterRecoverAmmoState;
  type.Base<CharacterBaseState>().Fields<&Self::recoverAmmo, &Self::startFrame, &Self::recoverCount>();
}

bool CharacterRecoverAmmoState::PreAction(AIBehaviors& fsm) {
  const bool goesOn = CharacterBaseState::PreAction(fsm);
  // Without a player or a weapon the refill is skipped, and the state goes on as the base class
  // decided.
  if (recoverAmmo && IsFrameJustMatched(startFrame) && player && player->weapon) {
    player->weapon->RecoverInState(recoverCount);
  }
  return goesOn;
}

}  // namespace battle
