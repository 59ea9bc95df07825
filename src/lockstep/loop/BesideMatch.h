// Avatars on pages must not change a match that runs meanwhile.
#pragma once

#include "core/OnlyShown.h"
#include "lockstep/loop/Battle.h"

namespace battle {

// Whether a match loads or runs in which `part` takes no part, as it is only looked at. Searches all parents
// of `part`, so don't call it for each fighter in each tick.
inline bool IsBesideMatch(const engine::Component& part) {
  return Battle::current && !Battle::current->IsOver() && core::OnlyShown::Covers(part);
}

}  // namespace battle
