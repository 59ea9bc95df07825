/*
 * Moves a character over flat ground and keeps it out of solid colliders. `Move` first takes the
 * whole step, then collects the colliders near the new place and lets `DoSweepTest` correct the
 * position. The correction tries to slide along the obstacle, then to turn aside by growing
 * angles, and at last returns to the old position. These steps share `near_`, `curPos_` and the
 * placement of the body, which each test moves, so their order matters. `DoAwake` has to run
 * before `DoInit`, and `DoInit` before any move.
 */
#include "battle/fighters/SCharacterController.h"

#include <algorithm>

#include "collision/Overlaps.h"
#include "collision/VTPhysicsManager.h"
#include "math/LMath.h"

namespace battle {
namespace {

using namespace Lockstep::Collision;
using Lockstep::Math::LMath;

// Replaces the height, so a character can't leave the ground through a move.
LVector3 AtGround(const LVector3& pos) {
  return {pos.x, SCharacterController::groundY, pos.z};
}
LVector3 Flat(const LVector3& way) {
  return {way.x, LFloat::zero, way.z};
}

// Returns null for a missing shape as well as for any other kind.
const Capsule* AsCapsule(const VTColliderProxy& proxy) {
  const BaseShape* const shape = proxy.Collider();
  return shape && shape->ColType() == EColType::Capsule ? static_cast<const Capsule*>(shape) : nullptr;
}

}  // namespace

void SCharacterController::Describe(engine::TypeBuilder<SCharacterController>& type) {
  engine::AddTypes<VTTransform, VTColliderProxy>();
  type.Base<Component>();
}

void SCharacterController::DoAwake() {
  transform_ = GetComponent<VTTransform>();
}

void SCharacterController::DoInit() {
  curPos_ = AtGround(transform_->Pos3());
  transform_->Pos3(curPos_);
  body_ = GetComponent<VTColliderProxy>();
  // Without a body the character still moves, but nothing blocks it.
  if (!body_) return;
  // Restore the shapes: an attack may have scaled them.
  if (designed_.empty()) designed_ = body_->allColliderInfos;
  body_->allColliderInfos = designed_;
  if (collision::VTPhysicsManager::instance) collision::VTPhysicsManager::instance->AddCollider(*body_);
  // Move the body's shapes to the character's position at once and mark the body as moved, so that trigger
  // areas around it report it.
  body_->RefreshShapes();
}

void SCharacterController::RefreshColliderPos(const LVector3& pos) {
  if (body_) body_->UpdatePosition(pos, true);
}

// Each scale starts from the designed shapes, so scales don't multiply: 2 and then 1.5 gives 1.5,
// not 3.
void SCharacterController::OverrideCollider(LFloat scale) {
  if (!body_ || designed_.empty()) return;
  body_->allColliderInfos = designed_;
  if (scale == LFloat::one) {
    body_->RefreshShapes();
  } else {
    body_->ScaleCollider(scale);
  }
}

// Ignores obstacles. `Move` uses it for its first, uncorrected step.
void SCharacterController::MoveDirectly(LVector3 delMove) {
  delMove = Flat(delMove);
  if (delMove == LVector3::zero) return;
  curPos_ = AtGround(transform_->Pos3() + delMove);
  transform_->Pos3(curPos_);
  RefreshColliderPos(curPos_);
}

void SCharacterController::Move(LVector3 delMove) {
  // Cleared before the early return, so that `DumpBuffer` doesn't report colliders of an earlier
  // move.
  near_.clear();
  delMove = Flat(delMove);
  if (delMove == LVector3::zero) return;
  const LVector3 oldPos = AtGround(transform_->Pos3());
  MoveDirectly(delMove);
  if (body_ && collision::VTPhysicsManager::instance)
    collision::VTPhysicsManager::instance->QueryRegion(*body_, near_);
  // When the sweep returns false, the full step taken above stands.
  if (!near_.empty() && DoSweepTest(oldPos, delMove)) {
    curPos_ = AtGround(curPos_);
    transform_->Pos3(curPos_);
    // The tests may have left the body at a rejected position, so put it where the character ends
    // up.
    PlaceBody(curPos_);
  }
  finalPos_ = transform_->position();
  // The flag is also set by triggers touched at positions that were tried and rejected. Only
  // `FindObstacle` sets it, and that runs only with a body.
  if (std::exchange(touchesTrigger_, false)) body_->IsMoved(true);
}

// Returns the first overlapping solid collider in query order, not the nearest. Triggers never
// block; touching one is only noted.
VTColliderProxy* SCharacterController::FindObstacle() {
  for (const auto& other : near_) {
    // Null entries are obstacles that `DoSweepTest` has struck off.
    if (!other || other == body_) continue;
    if (other->IsTrigger) {
      touchesTrigger_ = true;
    } else if (VTColliderProxy::TestShapeWithShapeEx(*body_, *other)) {
      return other.Get();
    }
  }
  return nullptr;
}

// Leaves the body at `pos` whatever the result, so callers must place it again if they choose
// another position.
bool SCharacterController::IsFreeAt(const LVector3& pos) {
  PlaceBody(pos);
  return !FindObstacle();
}

// Returns true when `curPos_` holds a position that `Move` must apply.
bool SCharacterController::DoSweepTest(const LVector3& oldPos, const LVector3& way) {
  outcome_ = Outcome::Free;
  VTColliderProxy* obstacle = FindObstacle();
  if (!obstacle) return false;
  const LFloat distance = way.magnitude();
  const LVector3 direction = way.normalized();
  // Ignore obstacles that the body overlapped before the move, or it could never leave them.
  while (obstacle && WasInside(*obstacle, oldPos)) {
    // Striking the obstacle off also keeps it out of the slide and fan tests below. Each pass
    // removes one, so the loop ends.
    std::ranges::replace(near_, engine::Ref<VTColliderProxy>(obstacle), nullptr);
    curPos_ = oldPos + direction * distance;
    PlaceBody(curPos_);
    obstacle = FindObstacle();
    if (!obstacle) return true;
  }
  LVector3 normal;
  // No normal can be found for this pair of shapes, so the obstacle doesn't stop the step.
  if (!FindNormal(*obstacle, oldPos, normal)) {
    outcome_ = Outcome::Ignored;
    return false;
  }
  // The body slides as far as it would have moved without the obstacle.
  const LVector3 slide = (direction - normal * LVector3::Dot(direction, normal)).normalized();
  // For direction (0.6, 0, 0.8) and normal (0, 0, -1), the dot product is -0.8. That leaves (0.6,
  // 0, 0), normalized to (1, 0, 0), so a step of 5 moves 5 along x instead of 3.
  curPos_ = oldPos + slide * distance;
  if (IsFreeAt(curPos_)) {
    outcome_ = Outcome::Slid;
    return true;
  }
  // `Fan` sets `curPos_` only when it succeeds. Otherwise the character stays where it was.
  if (!Fan(oldPos, direction, distance)) curPos_ = oldPos;
  return true;
}

// The normal's sign doesn't matter to the slide, as it enters the product twice. Round obstacles
// use the line from their center to the old position; boxes use the result of the overlap test.
bool SCharacterController::FindNormal(const VTColliderProxy& obstacle, const LVector3& oldPos,
                                      LVector3& normal) const {
  const BaseShape* const shape = obstacle.Collider();
  const Capsule* const own = AsCapsule(*body_);
  if (!shape || !own) return false;
  LVector3 point;
  LFloat depth;
  switch (shape->ColType()) {
    case EColType::Sphere:
    case EColType::Capsule:
      normal = Flat(oldPos - obstacle.VTTransform()->position());
      break;
    case EColType::AABB:
      Utils::TestAABBCapsuleEx(static_cast<const AABB&>(*shape), *own, point, depth, normal);
      break;
    case EColType::OBB:
      Utils::TestOBBCapsuleEx(static_cast<const OBB&>(*shape), *own, point, depth, normal);
      break;
    default:
      return false;
  }
  normal.Normalize();
  return true;
}

bool SCharacterController::WasInside(const VTColliderProxy& obstacle, const LVector3& oldPos) {
  const Capsule* const own = AsCapsule(*body_);
  const Capsule* const other = AsCapsule(obstacle);
  if (own && other) {
    const LVector3 apart = Flat(oldPos - obstacle.VTTransform()->position());
    // Two radii of 0.5 overlap at a distance of 0.9 but not at exactly 1.
    return apart.magnitude() < own->r + other->r;
  }
  PlaceBody(oldPos);
  const bool inside = VTColliderProxy::TestShapeWithShapeEx(*body_, obstacle);
  // Put the body back, since `FindNormal` tests boxes against its current place.
  PlaceBody(curPos_);
  return inside;
}

// Tries directions at growing angles to both sides. One that leads back is used only when no other is free.
bool SCharacterController::Fan(const LVector3& oldPos, const LVector3& direction, LFloat distance) {
  constexpr LFloat kStep = LMath::Deg2Rad * 15;
  constexpr LFloat kLimit = LMath::Deg2Rad * 90;
  bool found = false;
  LVector3 fallback;
  // Starts at 15 degrees and grows by 15 while below 90, trying both sides at each angle so that
  // the smallest free turn wins.
  for (LFloat angle = kStep; angle < kLimit; angle += kStep) {
    for (const LFloat turn : {angle, -angle}) {
      // Rotates on the ground plane: (1, 0, 0) turned by 15 degrees becomes about (0.97, 0, 0.26),
      // and by -15 degrees (0.97, 0, -0.26).
      const LFloat sine = LMath::Sin(turn), cosine = LMath::Cos(turn);
      const LVector3 turned = LVector3(cosine * direction.x - sine * direction.z, LFloat::zero,
                                       sine * direction.x + cosine * direction.z)
                                  .normalized();
      const LVector3 candidate = oldPos + turned * distance;
      if (!IsFreeAt(candidate)) continue;
      if (LVector3::Dot(turned, direction) >= LFloat::zero) {
        curPos_ = candidate;
        outcome_ = turn == angle ? Outcome::Turned : Outcome::TurnedOther;
        return true;
      }
      // Keeps the first free position that leads back, which has the smallest angle.
      if (!found) fallback = candidate;
      found = true;
    }
  }
  if (found) curPos_ = fallback;
  outcome_ = found ? Outcome::Back : Outcome::Stuck;
  return found;
}

// Appends to `text`. Raw values show the exact position, and the length also counts entries that
// were struck off.
void SCharacterController::DumpBuffer(std::string& text) const {
  text +=
      engine::Format("len:{0} fpos:{1},{2} ", near_.size(), finalPos_.x.RawValue(), finalPos_.z.RawValue());
  const int32_t colliders = collision::VTPhysicsManager::instance
                                ? collision::VTPhysicsManager::instance->collisionSystem.Count()
                                : 0;
  text += engine::Format("cC:{0} ac:{1} ", outcome_, colliders);
}

}  // namespace battle
