// A state that can give the player's weapon some shots back when the animation reaches `startFrame`.
#pragma once

#include "battle/fighters/CharacterBaseState.h"

namespace battle {

class CharacterRecoverAmmoState : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<CharacterRecoverAmmoState>& type);

  bool recoverAmmo = false;
  int32_t startFrame = 0;
  int32_t recoverCount = 0;

  bool PreAction(AIBehaviors& fsm) override;
};

}  // namespace battle
