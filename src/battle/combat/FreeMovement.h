// Walking during an attack or a charge: in a window of frames the fighter follows the stick.
#pragma once

#include "battle/data/AttackStateInfo.h"
#include "battle/fighters/FightableCharacter.h"

namespace battle::FreeMovement {

// One tick. `speed` is what the fighter would run at.
void Update(const FreeMove& window, FightableCharacter& fighter, LFloat speed, int32_t curFrame);
// What is seen of the walk; nothing without an animation controller for it.
void ShowWalk(const FreeMove& window, Character& character, bool moving);

}  // namespace battle::FreeMovement
