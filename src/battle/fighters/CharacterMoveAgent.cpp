/*
 * Moves an object either through its engine controller, which obstacles can stop, or by setting
 * its transform when the controller is missing or disabled. Moves with a duration wait in a list
 * that OnFixedUpdate works off step by step, followed by gravity. Teleport casts a ray down to
 * find the ground, clears that list and places the object there. Speeds are scaled by the world's
 * fixed step, so the stepwise methods must run once per fixed step.
 */
#include "battle/fighters/CharacterMoveAgent.h"

#include <algorithm>
#include <cmath>

#include "core/Directions.h"
#include "engine/World.h"
#include "engine/base/Log.h"

namespace battle {
namespace {

using engine::Quaternion;
using engine::Vector3;

constexpr float kRayLength = 30;
constexpr float kRayHeight = 3;
constexpr float kMinHeight = 0.1f;      // height of valid positions above the ground
constexpr float kShortestMove = 0.01f;  // seconds; shorter moves happen at once

float FixedStep() {
  return engine::Service<engine::World>().GetTime().fixedDelta;
}

}  // namespace

void CharacterMoveAgent::Describe(engine::TypeBuilder<CharacterMoveAgent>& type) {
  using Self = CharacterMoveAgent;
  type.Base<Component>().Fields<&Self::gravityEnabled, &Self::groundMask>().InertFields<&Self::gravity>();
}

void CharacterMoveAgent::OnCreated() {
  controller_ = GetComponent<engine::CharacterController>();
}

// ---- Moving

int32_t CharacterMoveAgent::Move(Vector3 displacement) {
  // Without an active controller nothing can stop the move, hence the result kNone below.
  if (IsControlled()) return controller_->Move(displacement);
  MoveDirectly(displacement);
  return engine::CharacterController::kNone;
}

int32_t CharacterMoveAgent::MoveRelatively(Vector3 displacement) {
  // The displacement is in the object's own space; the rotation turns it into world space.
  return Move(GetTransform().GetRotation() * displacement);
}

void CharacterMoveAgent::MoveDirectly(Vector3 displacement) {
  GetTransform().SetPosition(GetTransform().GetPosition() + displacement);
}

void CharacterMoveAgent::Move(Vector3 displacement, float time) {
  // This also catches a time of zero, which would otherwise be a divisor below.
  if (time < kShortestMove) {
    Move(displacement);
  } else {
    // The move is stored as a velocity. For example, 2 units in 0.5 seconds become 4 units per
    // second, which a fixed step of 0.125 seconds carries out as four moves of 0.5.
    movers_.push_back({displacement * (1 / time), time, 0});
  }
}

bool CharacterMoveAgent::SimpleMove(Vector3 velocity) {
  if (IsControlled()) return controller_->SimpleMove(velocity);
  MoveDirectly(velocity * FixedStep());
  return true;
}

void CharacterMoveAgent::OnFixedUpdate() {
  // Movers don't wait for each other: their moves add up within one step. Finished ones are
  // removed after the loop, because erasing inside it would invalidate its iterators.
  for (Mover& mover : movers_) {
    Move(mover.velocity * FixedStep());
    mover.movingTime += FixedStep();
  }
  std::erase_if(movers_, [](const Mover& mover) { return mover.time <= mover.movingTime; });
  UpdateByGravity();
}

void CharacterMoveAgent::UpdateByGravity() {
  // Gravity acts only through the controller, since a direct move would sink through the ground.
  // The fall has a constant speed and doesn't accelerate.
  if (gravityEnabled && gravity != Vector3::Zero() && IsControlled())
    controller_->Move(gravity * FixedStep());
}

void CharacterMoveAgent::MoveTo(Vector3, float, float, MoveToCompletedCallback) {
  engine::Log::Warning("MoveTo is not implemented in{0}", GetType().GetName());
}

// ---- Turning

void CharacterMoveAgent::LookTo(Vector3 direction) {
  // Dropping the height keeps the object upright. A direction straight up or down becomes zero,
  // which has no heading, so the rotation stays.
  direction.y = 0;
  if (direction != Vector3::Zero()) GetTransform().SetRotation(Quaternion::LookRotation(direction));
}

void CharacterMoveAgent::LookAt(Vector3 target) {
  LookTo(target - GetTransform().GetPosition());
}

void CharacterMoveAgent::RotateTowards(Vector3 direction, float rotationSpeed) {
  direction.y = 0;
  if (direction == Vector3::Zero()) return;
  Vector3 angles = GetTransform().GetEulerAngles();
  // The remainder lies between -180 and 180, so the object turns the shorter way. From 350 to 10
  // degrees the difference is -340, which becomes +20. At 90 degrees per second and a step of 0.02
  // seconds, the limit lets 1.8 of them through.
  const float way = std::remainder(Quaternion::LookRotation(direction).EulerAngles().y - angles.y, 360.0f);
  const float limit = rotationSpeed * FixedStep();
  angles.y += std::clamp(way, -limit, limit);
  GetTransform().SetEulerAngles(angles);
}

void CharacterMoveAgent::Rotate(Vector3 axis, float rotationSpeed) {
  const Quaternion turn = Quaternion::AngleAxis(rotationSpeed * FixedStep(), axis);
  // With `turn` on the left, the axis is taken in world space, not in the object's own.
  GetTransform().SetRotation(turn * GetTransform().GetRotation());
}

// ---- Placing

bool CharacterMoveAgent::Teleport(Vector3 target) {
  Vector3 ground;
  // The ray starts 3 above the target and is 30 long, so it finds ground up to 27 below the
  // target, and also ground slightly above it.
  if (!CalcValidPosition(target + Vector3::Up() * kRayHeight, kRayLength, ground)) return false;
  TeleportSimple(ground);
  return true;
}

void CharacterMoveAgent::TeleportAnyway(Vector3 target) {
  if (!Teleport(target)) GetTransform().SetPosition(target);
}

void CharacterMoveAgent::TeleportSimple(Vector3 target) {
  Stop();
  GetTransform().SetPosition(target);
}

bool CharacterMoveAgent::TeleportSafe() {
  constexpr float kFromAbove = 100, kLength = 110;
  const Vector3 origin = GetTransform().GetPosition() + Vector3::Up() * kFromAbove;
  Vector3 found;
  // The ray reaches 10 below the object. If it finds nothing, ten places on a circle of radius 5
  // are tried, beginning in front of the object.
  if (!CalcValidPosition(origin, kLength, found) &&
      !CalcValidPosition(origin, 5, GetTransform().GetForward(), 10, kLength, found)) {
    return false;
  }
  GetTransform().SetPosition(found);
  return true;
}

bool CharacterMoveAgent::CalcValidPosition(Vector3 position, float rayLength, Vector3& validPosition) const {
  const auto hit = engine::Physics::Raycast({position, Vector3::Up() * -1}, rayLength, groundMask);
  // The point lies slightly above the ground. On a miss it is zero, which is also a possible
  // place, so callers must go by the return value.
  validPosition = hit ? hit->point + Vector3::Up() * kMinHeight : Vector3::Zero();
  return hit.has_value();
}

bool CharacterMoveAgent::CalcValidPosition(Vector3 center, float radius, Vector3 baseDir,
                                           int32_t attemptCount, float rayLength, Vector3& validPosition,
                                           const std::function<bool(Vector3)>& extraCheck) const {
  for (int32_t i = 0; i < attemptCount; ++i) {
    // Ten attempts give 0, 36, 72 degrees and so on. With a count of zero the loop doesn't run, so
    // nothing is divided by zero.
    const float angle = 360.0f / static_cast<float>(attemptCount) * static_cast<float>(i);
    const Vector3 place = center + CommonExtern::RotateByUp(baseDir, angle) * radius;
    // The order matters: `extraCheck` receives the point on the ground, which exists only after a
    // hit.
    if (CalcValidPosition(place, rayLength, validPosition) && (!extraCheck || extraCheck(validPosition))) {
      return true;
    }
  }
  validPosition = Vector3::Zero();
  return false;
}

}  // namespace battle
