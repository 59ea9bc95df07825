/*
 * Steers a pickup towards a moving player. Begin draws the height aimed at and the arrival
 * distance; each Step then aims anew at the player's present position.
 */
#include "battle/pickups/PickupFlight.h"

#include "battle/fighters/Player.h"
#include "battle/pickups/LootArc.h"
#include "core/UtilExRandom.h"
#include "lockstep/loop/Tick.h"

namespace battle {

void PickupFlight::Begin() {
  constexpr LFloat kLeast = LFloat::FromRaw(8000);
  constexpr LFloat kMost = LFloat::FromRaw(12000);
  const LFloat height = UtilEx::RandomRange(kLeast, kMost);
  const LFloat threshold = UtilEx::RandomRange(kLeast, kMost);
  heightOffset_ = LVector3::up * height;
  sqrPickingThreshold_ = threshold * threshold;
  moveTime_ = LFloat::zero;
}

LVector3 PickupFlight::Step(const LVector3& from, const Player& target) {
  const auto& options = LootArc::GetOptions();
  moveTime_ += kTick;
  const LVector3 direction = (target.transform3D()->position() + heightOffset_ - from).normalized();
  // Speed grows with flight time: with speed 5 and acceleration 10, it is 7 after 0.2 seconds.
  return direction * (options.flySpeed + options.flyAceleration * moveTime_) * kTick;
}

bool PickupFlight::HasArrived(const LVector3& at, const Player& target) const {
  LVector3 left = target.transform3D()->position() - at;
  left.y = LFloat::zero;
  // Both sides are squared, which saves a root.
  return left.sqrMagnitude() < sqrPickingThreshold_;
}

}  // namespace battle
