#include "lockstep/Types.h"

#include "lockstep/loop/LockstepManager.h"
#include "lockstep/objects/AnimCurveManager.h"
#include "lockstep/objects/NetObject.h"
#include "lockstep/states/AIAnimationStates.h"
#include "lockstep/states/AIBehaviors.h"
#include "lockstep/states/AIComponent.h"
#include "lockstep/states/CharacterAnimator.h"
#include "lockstep/states/CooldownBaseState.h"
#include "lockstep/states/Effects.h"
#include "lockstep/states/LegacyAnimationCallback.h"
#include "lockstep/states/TimerTriggers.h"

namespace battle {

void RegisterLockstepTypes() {
  using engine::Registry;
  Registry::Add<LockstepManager>();
  Registry::Add<NetObject>();
  Registry::Add<AnimCurveManager>();
  Registry::Add<AIBehaviors>();
  Registry::Add<AIComponent>();
  Registry::Add<AIAnimationState>();
  Registry::Add<AIAnimationStates>();
  Registry::Add<CooldownBaseState>();
  Registry::Add<GameObjectBaseState>();
  Registry::Add<LegacyAnimationCallback>();
  Registry::Add<CharacterAnimator>();
  Registry::Add<DelayTrigger>();
  Registry::Add<TimerTrigger>();
  Registry::Add<StateFX>();
  Registry::Add<AudioInfo>();
}

}  // namespace battle
