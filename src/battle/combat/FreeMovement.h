// Walking during an attack or a charge: in a window of frames the fighter follows the stick.
#pragma once

#include "battle/data/AttackStateInfo.h"
#include "battle/fighters/FightableCharacter.h"

namespace battle::FreeMovement {

// Runs one tick. `speed` is the fighter's running speed.
void Update(const FreeMove& window, FightableCharacter& fighter, LFloat speed, int32_t curFrame);
// Starts or stops the walking animation, if `window`, a range of frames, names an animation controller.
void ShowWalk(const FreeMove& window, Character& character, bool moving);

}  // namespace battle::FreeMovement
