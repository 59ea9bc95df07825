/*
 * Runs the arena for 2000 ticks and adds each fighter's state to a digest.
 */
#include "digest/Arena.h"
#include "digest/Groups.h"

namespace digest {

void DigestBattle(Digest& digest) {
  // Set before the arena is built, because its construction already draws random directions.
  UtilEx::intSeed = 8;
  Arena arena(20, 80);
  for (int32_t tick = 0; tick < 2000; ++tick) {
    arena.Tick();
    for (const ArenaFighter* fighter : arena.GetFighters()) {
      const auto* const state = static_cast<const ArenaState*>(fighter->GetCurrentState());
      digest.Add(fighter->transform3D()->position(), fighter->transform3D()->rotation(), fighter->contacts);
      digest.Add(std::string_view(state->name), state->stateTime, state->curAnimFrame, state->isFinished);
    }
    digest.Add(UtilEx::intSeed);
  }
}

}  // namespace digest
