#include "battle/stage/loot/LootState.h"

#include "core/UtilExRandom.h"
#include "lockstep/loop/Tick.h"
#include "lockstep/objects/ResourceOwner.h"
#include "lockstep/states/AIBehaviors.h"
#include "lockstep/states/StateComponent.h"

namespace battle {

void LootState::Init(AIBehaviors& fsm, const InitParam* param) {
  GameObjectBaseState::Init(fsm, param);
  auto* const owner = fsm.GetComponent<ResourceOwner>();
  if (owner && clearOtherFXs()) owner->ClearFXs();
  StateComponent::PlayFX(fsm.GetSceneObject(), stateFXs);
  StateComponent::PlayAudio(fsm.GetSceneObject(), audioInfos);
}

void LootState::StateEnded(AIBehaviors& fsm) {
  StateComponent::StopFX(stateFXs);
  StateComponent::StopAudio(audioInfos);
  GameObjectBaseState::StateEnded(fsm);
}

void LootState::Describe(engine::TypeBuilder<LootState>& type) {
  type.Base<GameObjectBaseState>().Fields<&LootState::stateFXs, &LootState::audioInfos>();
}

// ---- The arc

const GameGlobalSettings::RewardOptions& LootArc::GetOptions() {
  return GameGlobalSettings::Read(&GameGlobalSettings::rewardOptions);
}

void LootArc::Begin() {
  args_ = GetOptions().dropArgs;
  hSpeed_ = UtilEx::RandomRange(args_.hSpeedMin, args_.hSpeedMax);
  vSpeed_ = UtilEx::RandomRange(args_.vSpeedMin, args_.vSpeedMax);
  moveTime_ = LFloat::zero;
  barelyLeft_ = false;
}

LVector3 LootArc::Step() {
  moveTime_ += kTick;
  const LFloat speed = vSpeed_ + args_.gravity * moveTime_;
  return {kTick * hSpeed_, kTick * speed, LFloat::zero};
}

void LootArc::Bounce() {
  const LFloat speed = vSpeed_ + args_.gravity * moveTime_;
  const bool barelyLeft = moveTime_ <= kTick;
  moveTime_ = LFloat::zero;
  hSpeed_ = hSpeed_ * args_.hAttenuation;
  vSpeed_ = -speed * args_.vAttenuation;
  // Gravity gives back in each tick what such a bounce takes; it would never lie still.
  if (std::exchange(barelyLeft_, barelyLeft) && barelyLeft) vSpeed_ = LFloat::zero;
}

}  // namespace battle
