// What the rest of the battle wants to know of a character's state besides its name.
#pragma once

#include <cstdint>

namespace battle {

enum class StateKind : int32_t { Other, Attack, Idle, Run, Dead, Patrol, Storage };

}  // namespace battle
