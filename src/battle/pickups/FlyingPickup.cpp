#include "battle/pickups/FlyingPickup.h"

#include "battle/fighters/ports/Battlefield.h"
#include "core/MathHelper.h"
#include "core/UtilExRandom.h"
#include "engine/ObjectPool.h"
#include "lockstep/loop/Tick.h"

namespace battle {

void FlyingPickup::Describe(engine::TypeBuilder<FlyingPickup>& type) {
  type.Base<Pickup>();
}

using Lockstep::Math::MathHelper;

bool IsInCircle(const LVector3& center, const Player* player, LFloat radius, LFloat& sqrDistance) {
  sqrDistance = LFloat::zero;
  if (!player) return false;
  LVector3 way = player->transform3D()->position() - center;
  way.y = LFloat::zero;
  if (way == LVector3()) return true;
  sqrDistance = way.sqrMagnitude();
  // An effect may take more than all of it.
  return radius >= LFloat::zero && radius * radius >= sqrDistance;
}

// ---- A new life

void FlyingPickup::ResetPicking() {
  rewardOptions_ = GameGlobalSettings::Read(&GameGlobalSettings::rewardOptions);
  constexpr LFloat kLeast = LFloat::FromRaw(8000);
  constexpr LFloat kMost = LFloat::FromRaw(12000);
  const LFloat height = UtilEx::RandomRange(kLeast, kMost);
  const LFloat threshold = UtilEx::RandomRange(kLeast, kMost);
  heightOffset_ = LVector3::up * height;
  sqrPickingThreshold_ = threshold * threshold;
  moveTime = LFloat::zero;
  isPlayerDetected = isPicked = isRelease = false;
  isAITarget = false;
  pickingTarget = nullptr;
  // What its last life left behind must not show.
  hSpeed_ = vSpeed_ = y_ = LFloat::zero;
  dropBornFinished_ = false;
}

// ---- The fall

void FlyingPickup::SetBornPosition() {
  VTTransform& pose = *transform3D();
  const auto& args = rewardOptions_.dropArgs;
  pose.LookRotation(MathHelper::LRandomForward());
  pose.position(pose.TransformPoint({LFloat::zero, args.bornHeight, LFloat::zero}));
  y_ = pose.position().y;
  hSpeed_ = UtilEx::RandomRange(args.hSpeedMin, args.hSpeedMax);
  vSpeed_ = UtilEx::RandomRange(args.vSpeedMin, args.vSpeedMax);
  dropBornFinished_ = false;
}

void FlyingPickup::Fall() {
  moveTime += kTick;
  const LFloat speed = vSpeed_ + rewardOptions_.dropArgs.gravity * moveTime;
  VTTransform& pose = *transform3D();
  pose.position(pose.TransformPoint({kTick * hSpeed_, kTick * speed, LFloat::zero}));
  y_ += kTick * speed;
  if (y_ > LFloat::zero) return;
  moveTime = LFloat::zero;
  dropBornFinished_ = true;
}

// ---- Who takes it

Player* FlyingPickup::GetInTriggerPlayer(LFloat radius, bool usePlayerEnhance) {
  Player* nearest = nullptr;
  LFloat least;
  const LVector3 place = transform3D()->position();
  for (const auto& player : Battlefield::Get().GetRealPlayers()) {
    if (!player || player->isDead || player->playerData.isDevils) continue;
    const LFloat reach = usePlayerEnhance ? player->GetAdjustedFoodPickRadius(radius) : radius;
    LFloat sqrDistance;
    const bool inside = IsInCircle(place, player.Get(), reach, sqrDistance);
    OnTested(*player, reach, sqrDistance);
    if (!inside || (nearest && sqrDistance >= least)) continue;
    nearest = player.Get();
    least = sqrDistance;
  }
  return nearest;
}

bool FlyingPickup::Fly(const Player& target) {
  moveTime += kTick;
  VTTransform& pose = *transform3D();
  const LVector3 aim = target.transform3D()->position();
  const LVector3 direction = (aim + heightOffset_ - pose.position()).normalized();
  const LFloat speed = rewardOptions_.flySpeed + rewardOptions_.flyAceleration * moveTime;
  LVector3 step = direction * speed * kTick;
  step.y = LFloat::zero;
  pose.position(pose.position() + step);
  // Picked from any height.
  LVector3 left = aim - pose.position();
  left.y = LFloat::zero;
  return left.sqrMagnitude() < sqrPickingThreshold_;
}

void FlyingPickup::Leave(std::string_view poolKey) {
  isRelease = true;
  engine::ObjectPool::Release(poolKey, GetSceneObject());
}

}  // namespace battle
