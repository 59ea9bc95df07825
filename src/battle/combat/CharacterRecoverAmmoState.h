// A state in which the player's weapon gets shots back at a frame.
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
