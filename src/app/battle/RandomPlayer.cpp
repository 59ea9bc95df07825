/*
 * Sends LockstepManager one Move input, a press or a release in a random direction, then waits a
 * random 0.1 to 0.8 seconds of the world's time before the next.
 */
#include "app/battle/RandomPlayer.h"

#include "engine/World.h"
#include "lockstep/loop/LockstepManager.h"
#include "math/LMathExtension.h"

namespace app {

using battle::BattleKeyState;
using battle::BattleKeyType;
using battle::LFloat;
using battle::LVector3;

void RandomPlayer::Describe(engine::TypeBuilder<RandomPlayer>& type) {
  type.Name("Sample.RandomPlayer").Base<Component>();
  type.Method("SetSeed", &RandomPlayer::SetSeed);
}

void RandomPlayer::OnFrame() {
  const double now = engine::World::Get().GetTime().now;
  // Nothing is drawn on this way out, so the values drawn depend on the seed and not on how many
  // frames pass in between.
  if (now < next_ || !battle::LockstepManager::Instance) return;
  next_ = now + random_.Between(0.1f, 0.8f);
  const bool stop = random_.Below(0, 5) == 0;
  // Both parts are drawn for a release too, so each input advances random_ by the same four calls.
  const LFloat x(random_.Between(-1.0f, 1.0f));
  const LFloat z(random_.Between(-1.0f, 1.0f));
  const LVector3 direction(x, LFloat::zero, z);
  battle::LockstepManager::Instance->AddInput(BattleKeyType::Move,
                                              stop ? BattleKeyState::KeyUp : BattleKeyState::KeyDown,
                                              direction.normalized(), LFloat::zero);
}

}  // namespace app
