/*
 * Creates projectiles at a launch point, singly or in batches. The first `Generate` does the
 * shared work: it takes a copy from the pool or instantiates one, sets its simulated pose, hands
 * over the launch data and starts its state machine. The other two methods call it and then place
 * and turn the result according to their settings. The simulation works on the fixed-point pose in
 * `VTTransform`; the floating-point values only position the engine's object.
 */
#include "battle/combat/projectiles/ProjectileLauncher.h"

#include "battle/data/GameLayer.h"
#include "battle/fighters/VTCharacterMoveAgent.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/MathHelper.h"
#include "core/UtilExRandom.h"
#include "engine/Instantiate.h"
#include "engine/ObjectPool.h"
#include "math/LMathExtension.h"

namespace battle {

using Lockstep::Math::LMathExtension;
using Lockstep::Math::LQuaternion;
using Lockstep::Math::MathHelper;

namespace {

// Leaves `place` unchanged if there is no ground below.
void PutOnGround(LVector3& place) {
  LVector3 ground;
  if (VTCharacterMoveAgent::CalcValidPosition(place, ground)) place = ground;
}

}  // namespace

engine::SceneObject* ProjectileLauncher::Generate(const engine::SceneObject* original,
                                                  const VTTransform& launchPoint,
                                                  const ProjectileController::Launch& launch) {
  // Avatars on pages launch nothing, as no tick would move it.
  if (!original || (launch.owner && launch.owner->IsOnlyShown())) return nullptr;
  const LVector3 position = launchPoint.position();
  const LQuaternion rotation = launchPoint.rotation();
  const engine::Vector3 shownAt = LMathExtension::ToVector3(position);
  const engine::Quaternion shownTurn = LMathExtension::ToQuaternion(rotation);
  engine::ObjectPool* const pool = engine::ObjectPool::Find(PoolKey::PROJECTILE);
  engine::SceneObject* object = pool ? pool->Spawn(original, shownAt, shownTurn) : nullptr;
  // Covers both a missing pool and a pool that yields no copy.
  if (!object) object = &engine::Instantiate(*original, shownAt, shownTurn);
  // Added if the template lacks it, which is why the other methods can dereference the pose
  // without a test.
  auto& pose = object->GetOrAddComponent<VTTransform>();
  pose.Identity();
  pose.position(position);
  pose.rotation(rotation);
  Battlefield::current->AttachToScene(*object);
  // Must precede the start of the machine: the first state's `Init` may read the owner and the
  // launch data, as `ProjectileCurveState` does.
  if (auto* const controller = object->GetComponent<ProjectileController>())
    controller->Setup(launch, original);
  if (auto* const machine = object->GetComponent<AIBehaviors>()) {
    // A copy from the pool may have run its machine in an earlier flight, so the mark is cleared
    // before the initial state is entered.
    machine->InitStated = false;
    machine->ChangeInitState();
  }
  return object;
}

engine::SceneObject* ProjectileLauncher::Generate(const ProjectileInfo& info, const VTTransform& launchPoint,
                                                  const ProjectileController::Launch& launch) {
  engine::SceneObject* const object = Generate(info.projectile.Get(), launchPoint, launch);
  if (!object) return nullptr;
  auto& pose = *object->GetComponent<VTTransform>();
  // The offset is turned by the launch rotation alone, so it has to be computed before
  // `info.rotation` is applied.
  LVector3 place = pose.position() + pose.rotation() * info.offset;
  pose.Rotate(info.rotation);
  if (info.placeOnGround) PutOnGround(place);
  pose.position(place);
  return object;
}

int32_t ProjectileLauncher::GenerateBatch(const BatchProjectileInfo& info, const VTTransform& launchPoint,
                                          const ProjectileController::Launch& launch) {
  using Info = BatchProjectileInfo;
  // Also keeps the division by `count` below from dividing by zero.
  if (info.count <= 0) return 0;
  LVector3 direction = LVector3::forward;
  if (info.baseDirectionMode == Info::BaseDirectionMode::ByBaseRotation) {
    direction = LQuaternion::Euler(info.baseRotation) * launchPoint.forward();
  } else if (info.baseDirectionMode == Info::BaseDirectionMode::Random) {
    direction = MathHelper::LRandomForward();
  }
  // The division is between integers and drops the remainder: a count of 7 gives a raw value of
  // 514285.
  const LFloat step =
      info.deltaAngle != LFloat::zero ? info.deltaAngle : LFloat::FromRaw(3600000 / info.count);
  int32_t generated = 0;
  for (int32_t k = 1; k <= info.count; ++k) {
    engine::SceneObject* const object = Generate(info.projectile.Get(), launchPoint, launch);
    if (!object) return generated + 1;
    generated += 2;
    auto& pose = *object->GetComponent<VTTransform>();
    const LFloat distance = UtilEx::RandomRange(info.distanceMin, info.distanceMax);
    LVector3 place = pose.position() + direction * distance;
    if (info.placeOnGround) PutOnGround(place);
    // Added after the ground is found, so the projectile ends up at this height above it instead
    // of being pulled down.
    pose.position(place + LVector3::up * info.heightOffset);
    // In the remaining mode the projectile keeps the rotation of the launch point.
    if (info.facingMode == Info::FacingMode::Emanative) {
      pose.LookRotation(direction);
    } else if (info.facingMode == Info::FacingMode::Random) {
      pose.LookRotation(MathHelper::LRandomForward());
    }
    if (info.directionMode == Info::DirectionMode::Random) {
      direction = MathHelper::LRandomForward();
      continue;
    }
    const bool alternates = info.directionMode == Info::DirectionMode::SymmetricalAngle;
    // Each turn starts from the previous direction, so the alternating turns must grow to fan out
    // on both sides. With a step of 10 the turns are 10, -20, 30, -40, and the projectiles stand
    // at 0, 10, -10, 20, -20.
    const LFloat turn = !alternates ? step : k % 2 != 0 ? step * k : -step * k;
    direction = LQuaternion::AngleAxis(turn, LVector3::up) * direction;
  }
  return generated;
}

}  // namespace battle
