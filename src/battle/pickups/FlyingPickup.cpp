/*
 * Moves pickups and finds the players near them. SetBornPosition raises the object and starts its
 * arc, and Fall follows that arc until the height reaches 0. Derived classes then call
 * GetInTriggerPlayer to choose a target, Fly once per tick until it returns true, and Leave at the
 * end.
 */
#include "battle/pickups/FlyingPickup.h"

#include "battle/fighters/ports/Battlefield.h"
#include "core/MathHelper.h"
#include "engine/ObjectPool.h"
#include "math/LMathExtension.h"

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
  // With the offset (3, 7, 4) the height is dropped and 9 + 16 = 25 remains, so a radius of 5
  // still reaches the player.
  sqrDistance = way.sqrMagnitude();
  // An effect may make `radius` negative. Its square alone would be positive and let the player take the
  // pickup.
  return radius >= LFloat::zero && radius * radius >= sqrDistance;
}

// ---- Fall

void FlyingPickup::SetBornPosition() {
  VTTransform& pose = *transform3D();
  // The steps of the arc are in local coordinates, so this random rotation decides the direction
  // of the fall.
  pose.LookRotation(MathHelper::LRandomForward());
  pose.position(pose.TransformPoint({LFloat::zero, LootArc::GetOptions().dropArgs.bornHeight, LFloat::zero}));
  y_ = pose.position().y;
  GetTransform().SetPosition(pose.FloatPosition());
  GetTransform().SetRotation(Lockstep::Math::LMathExtension::ToQuaternion(pose.rotation()));
  arc_.Begin();
  dropBornFinished_ = false;
}

void FlyingPickup::Fall() {
  const LVector3 way = arc_.Step();
  VTTransform& pose = *transform3D();
  pose.position(pose.TransformPoint(way));
  y_ += way.y;
  // Reaching or passing 0 ends the fall: a height of 0.1 and a step of -0.3 give -0.2.
  dropBornFinished_ = y_ <= LFloat::zero;
}

// ---- Picking

Player* FlyingPickup::GetInTriggerPlayer(LFloat radius, bool usePlayerEnhance, int32_t preferredID) {
  Player* nearest = nullptr;
  LFloat least;
  const LVector3 place = transform3D()->position();
  for (const auto& player : Battlefield::current->GetRealPlayers()) {
    if (!player || player->isDead || player->playerData.isDevils) continue;
    const LFloat reach = usePlayerEnhance ? player->GetAdjustedFoodPickRadius(radius) : radius;
    LFloat sqrDistance;
    const bool inside = IsInCircle(place, player.Get(), reach, sqrDistance);
    // Reported before the test for `inside`, so OnTested also hears of players out of reach.
    OnTested(*player, reach, sqrDistance);
    if (!inside) continue;
    // Ends the search at once; players later in the list are not tested.
    if (preferredID != 0 && player->playerID() == preferredID) return player.Get();
    // For squared distances 9, 4 and 4 the second player is kept.
    if (nearest && sqrDistance >= least) continue;
    nearest = player.Get();
    least = sqrDistance;
  }
  return nearest;
}

bool FlyingPickup::Fly(const Player& target) {
  VTTransform& pose = *transform3D();
  LVector3 step = flight_.Step(pose.position(), target);
  // The flight aims above the player, but the pickup itself stays at its height.
  step.y = LFloat::zero;
  pose.position(pose.position() + step);
  return flight_.HasArrived(pose.position(), target);
}

void FlyingPickup::Leave(std::string_view poolKey) {
  // Set first, since the derived ticks stop on this flag.
  isRelease = true;
  engine::ObjectPool::Release(poolKey, GetSceneObject());
}

}  // namespace battle
