#include "battle/pickups/LootArc.h"

#include "core/UtilExRandom.h"
#include "lockstep/loop/Tick.h"

namespace battle {

const GameGlobalSettings::RewardOptions& LootArc::GetOptions() {
  return GameGlobalSettings::GetPart(&GameGlobalSettings::rewardOptions);
}

void LootArc::Begin() {
  const auto& args = GetOptions().dropArgs;
  hSpeed_ = UtilEx::RandomRange(args.hSpeedMin, args.hSpeedMax);
  vSpeed_ = UtilEx::RandomRange(args.vSpeedMin, args.vSpeedMax);
  moveTime_ = LFloat::zero;
  barelyLeft_ = false;
}

LVector3 LootArc::Step() {
  moveTime_ += kTick;
  const LFloat speed = vSpeed_ + GetOptions().dropArgs.gravity * moveTime_;
  return {kTick * hSpeed_, kTick * speed, LFloat::zero};
}

void LootArc::Bounce() {
  const auto& args = GetOptions().dropArgs;
  const LFloat speed = vSpeed_ + args.gravity * moveTime_;
  const bool barelyLeft = moveTime_ <= kTick;
  moveTime_ = LFloat::zero;
  hSpeed_ = hSpeed_ * args.hAttenuation;
  vSpeed_ = -speed * args.vAttenuation;
  // End the movement after two successive bounces that lasted only one tick. Otherwise gravity would add new
  // speed in each tick, and the item would never rest.
  if (std::exchange(barelyLeft_, barelyLeft) && barelyLeft) vSpeed_ = LFloat::zero;
}

}  // namespace battle
