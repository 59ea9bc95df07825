/*
 * Turns requests to move, turn or teleport into changes of the character's pose. Steps go through
 * the controller, which handles collisions; displacements over time wait in `movers_` and are fed
 * to the same Move a piece per tick by DoUpdate. Teleports cast a ray down to look for ground,
 * then set the rendered and the simulated position together. `hasLeftBody_` remembers whether a
 * move through walls has disabled the body, so that only such a move enables it again.
 */
#include "battle/fighters/VTCharacterMoveAgent.h"

#include <algorithm>

#include "battle/data/GameLayer.h"
#include "collision/VTPhysicsManager.h"
#include "core/Directions.h"
#include "engine/base/Log.h"
#include "lockstep/loop/Tick.h"
#include "math/LMathExtension.h"

namespace battle {
namespace {

using Lockstep::Math::LFloat;
using Lockstep::Math::LMath;
using Lockstep::Math::LMathExtension;
using Lockstep::Math::LQuaternion;
using Lockstep::Math::LVector3;

constexpr LFloat MIN_HEIGHT = LFloat::EN2;  // height of valid positions above the ground
// Lifts the start of the ray, so that a position on the ground or slightly below it still finds
// that ground.
constexpr LVector3 RAY_HEIGHT{LFloat::zero, LFloat{true, 3000}, LFloat::zero};
// Seconds; a shorter move happens at once.
constexpr LFloat kShortestTime = LFloat::EN2;

// False if there is no ground below.
bool FindGround(const LVector3& above, LVector3& validPosition) {
  constexpr LFloat kFarthest{1000};
  LVector3 hit;
  const auto* const world = collision::VTPhysicsManager::instance;
  // A missing physics world counts as no ground. Callers must check the result, because
  // `validPosition` is then zero, which is also a possible place.
  const bool found = world && world->Raycast(above, LVector3::down, hit, kFarthest, GameLayer::ID::Ground());
  validPosition = found ? hit + LVector3::up * MIN_HEIGHT : LVector3::zero;
  return found;
}

// Returns the same direction as an angle between -180 and 180 degrees.
LFloat ShorterWay(LFloat degrees) {
  // The remainder keeps the sign of `degrees`. A difference of 350 becomes -10, and -340 becomes
  // 20; exactly 180 stays 180.
  const LFloat rest = LFloat::FromRaw(degrees.RawValue() % LFloat::f360.RawValue());
  if (rest > LFloat::f180) return rest - LFloat::f360;
  return rest < -LFloat::f180 ? rest + LFloat::f360 : rest;
}

}  // namespace

void VTCharacterMoveAgent::Describe(engine::TypeBuilder<VTCharacterMoveAgent>& type) {
  engine::Registry::Add<SCharacterController>();
  type.Base<Component>();
}

// ---- Set-up and body

void VTCharacterMoveAgent::OnCreated() {
  controller_ = GetComponent<SCharacterController>();
}

void VTCharacterMoveAgent::DoAwake() {
  // Looks the controller up again, since it may have been added after OnCreated ran.
  controller_ = GetComponent<SCharacterController>();
  if (controller_ && controller_->IsEnabled()) controller_->DoAwake();
}

void VTCharacterMoveAgent::DoInit() {
  if (controller_ && controller_->IsEnabled()) controller_->DoInit();
}

void VTCharacterMoveAgent::DoUpdate(LFloat deltaTime) {
  UpdateMovers(deltaTime);
  UpdateByGravity();
}

// Needs either a controller or a VTTransform on the object, because the result is dereferenced
// unchecked.
VTTransform& VTCharacterMoveAgent::Pose() const {
  return controller_ ? *controller_->transform3D() : *GetComponent<VTTransform>();
}

void VTCharacterMoveAgent::LeaveBody() {
  auto* const body = GetComponent<VTColliderProxy>();
  // Also keeps the flag right on later ticks of the same move: the body is already disabled then,
  // and `hasLeftBody_` stays true from the first call.
  if (!body || !body->IsEnabled()) return;
  body->SetEnabled(false);
  hasLeftBody_ = true;
}

// Enables the body only if LeaveBody disabled it. Other code disables bodies, too, such as those of dead
// fighters.
void VTCharacterMoveAgent::ReturnToBody() {
  // Clearing the flag makes a second call harmless. If another move through walls is still
  // running, its next step disables the body again.
  if (!std::exchange(hasLeftBody_, false)) return;
  if (auto* const body = GetComponent<VTColliderProxy>()) body->SetEnabled(true);
}

void VTCharacterMoveAgent::OverrideCollider(LFloat scale) {
  if (controller_) controller_->OverrideCollider(scale);
}

// ---- Moving

void VTCharacterMoveAgent::Move(const LVector3& displacement) {
  if (!controller_) return;
  // A disabled controller still moves the character, but without collisions.
  if (controller_->IsEnabled()) {
    controller_->Move(displacement);
  } else {
    controller_->MoveDirectly(displacement);
  }
}

void VTCharacterMoveAgent::MoveDirectly(const LVector3& displacement) {
  if (controller_) controller_->MoveDirectly(displacement);
}

void VTCharacterMoveAgent::MoveRelatively(const LVector3& displacement) {
  Move(Pose().TransformDirection(displacement));
}

void VTCharacterMoveAgent::Move(const LVector3& displacement, LFloat time, bool penetrateWall) {
  Mover mover;
  mover.penetrateWall = penetrateWall;
  // The limit also keeps a zero or tiny `time` out of the division below. A move of 6 units in 2
  // seconds gets a velocity of 3 units per second.
  if (time < kShortestTime) {
    Move(displacement);
  } else {
    mover.velocity = displacement / time;
    mover.time = time;
    mover.isMoving = true;
  }
  movers_.push_back(mover);
}

// Removes a finished mover one tick after its last step. Until then a mover with `penetrateWall` keeps the
// body disabled.
void VTCharacterMoveAgent::UpdateMovers(LFloat deltaTime) {
  for (size_t i = 0; i < movers_.size();) {
    if (!movers_[i].isMoving) {
      const bool penetrated = movers_[i].penetrateWall;
      movers_.erase(movers_.begin() + static_cast<std::ptrdiff_t>(i));
      // Must follow the erase of this mover only; the index stays, because the next mover has
      // slipped into its place.
      if (penetrated) ReturnToBody();
      continue;
    }
    Mover& mover = movers_[i++];
    // Don't shorten the last step, even if `time` ends within it.
    mover.movingTime += deltaTime;
    // With `time` 0.25 and ticks of 0.1, `movingTime` reaches 0.3 in the third step, which brings
    // the whole way to 1.2 times the displacement.
    mover.isMoving = mover.movingTime < mover.time;
    // Comes before the step, or the first one would still collide.
    if (mover.penetrateWall) LeaveBody();
    Move(mover.velocity * deltaTime);
  }
}

void VTCharacterMoveAgent::Stop() {
  // Must be read before the list is cleared.
  const bool penetrated = std::ranges::any_of(movers_, &Mover::penetrateWall);
  movers_.clear();
  if (penetrated) ReturnToBody();
}

void VTCharacterMoveAgent::MoveTo(const LVector3&, LFloat, LFloat, MoveToCompletedCallback) {
  engine::Log::Warning("MoveTo is not implemented in{0}", GetType().GetName());
}

// ---- Turning

void VTCharacterMoveAgent::LookTo(LVector3 direction) {
  direction.y = LFloat::zero;
  // A direction that is zero or purely vertical gives no heading, so the rotation stays as it is.
  if (direction != LVector3::zero) Pose().rotation(LQuaternion::LookRotation(direction));
}

void VTCharacterMoveAgent::LookAt(const LVector3& target) {
  LookTo(target - Pose().Pos3());
}

void VTCharacterMoveAgent::RotateTowards(LVector3 direction, LFloat rotationSpeed) {
  direction.y = LFloat::zero;
  if (direction == LVector3::zero) return;
  LVector3 angles = Pose().rotation().eulerAngles();
  const LFloat way = ShorterWay(LQuaternion::LookRotation(direction).eulerAngles().y - angles.y);
  // `rotationSpeed` must not be negative, or the bounds of the clamp would swap. Facing 350
  // degrees with a goal of 10, the way is 20; with a limit of 12 the new angle is 362, the same as
  // 2.
  const LFloat limit = rotationSpeed * kTick;
  angles.y += LMath::Clamp(way, -limit, limit);
  Pose().rotation(LQuaternion::Euler(angles));
}

void VTCharacterMoveAgent::Rotate(const LVector3& axis, LFloat rotationSpeed) {
  Pose().rotation(LQuaternion::AngleAxis(rotationSpeed * kTick, axis) * Pose().rotation());
}

// ---- Placing

// Moves the rendered object too, or it would glide to the new position.
void VTCharacterMoveAgent::Place(const LVector3& position) {
  GetTransform().SetPosition(LMathExtension::ToVector3(position));
  Pose().position(position);
}

bool VTCharacterMoveAgent::Teleport(const LVector3& target) {
  LVector3 ground;
  // The ground point only proves that the target is valid; the character goes to `target` itself.
  // A failed check comes before Stop, so running moves then continue.
  if (!CalcValidPosition(target, ground)) return false;
  // Otherwise the remaining movers would push the character on from its new place. Stop is
  // virtual, so agents that follow a path drop it, too.
  Stop();
  Place(target);
  if (controller_) controller_->RefreshColliderPos(target);
  // Mark the body as moved: trigger areas only report bodies that have moved, and a new position alone
  // doesn't count.
  if (controller_ && controller_->colliderProxy()) controller_->colliderProxy()->IsMoved(true);
  return true;
}

void VTCharacterMoveAgent::TeleportAnyway(const LVector3& target) {
  if (!Teleport(target)) Place(target);
}

void VTCharacterMoveAgent::TeleportSimple(const LVector3& target) {
  Stop();
  Place(target);
}

bool VTCharacterMoveAgent::TeleportSafe() {
  // The circle of CalcValidPosition casts from the height it is given, without RAY_HEIGHT, so the
  // start must already be high. From 100 above, a ray of 1000 reaches ground down to 900 below the
  // character.
  const LVector3 origin = Pose().position() + LVector3::up * LFloat::f100;
  LVector3 found;
  if (!FindGround(origin, found) && !CalcValidPosition(origin, LFloat::five, Pose().forward(), 10, found)) {
    return false;
  }
  Place(found);
  return true;
}

bool VTCharacterMoveAgent::CalcValidPosition(const LVector3& position, LVector3& validPosition) {
  return FindGround(position + RAY_HEIGHT, validPosition);
}

bool VTCharacterMoveAgent::CalcValidPosition(const LVector3& center, LFloat radius, const LVector3& baseDir,
                                             int32_t attemptCount, LVector3& validPosition) {
  for (int32_t i = 0; i < attemptCount; ++i) {
    // Ten attempts are 36 degrees apart, starting at `baseDir`. With a count of 0 the loop doesn't
    // run, so nothing is divided by it.
    const LVector3 direction = CommonExtern::RotateByUp(baseDir, LFloat::f360 / attemptCount * i);
    if (FindGround(center + direction * radius, validPosition)) return true;
  }
  validPosition = LVector3::zero;
  return false;
}

// ---- Dumps

void VTCharacterMoveAgent::DumpBuffer(std::string& text) {
  // Raw integers show even the smallest difference between two dumps, which rounded decimals could
  // hide.
  if (controller_) controller_->DumpBuffer(text);
  for (const Mover& mover : movers_) {
    const LVector3& v = mover.velocity;
    text += engine::Format("movingTime:{0} ", mover.movingTime.RawValue());
    text += engine::Format("time:{0} ", mover.time.RawValue());
    text += engine::Format("velocity:({0},{1},{2}) ", v.x.RawValue(), v.y.RawValue(), v.z.RawValue());
  }
}

}  // namespace battle
