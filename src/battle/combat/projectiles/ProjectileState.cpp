/*
 * Runs one flight of a projectile, tick by tick. Init copies the designers' settings into
 * `flight`, may choose a target and puts the projectile at its start. After that PreAction decides
 * in each tick whether the flight goes on, and DoAction moves the projectile, tests its hits at
 * the new place and then launches further projectiles from there. Homing and rebounds change the
 * flight by rewriting `flight.moveMode`, so code that runs during a flight must read the mode from
 * `flight` and not from the setting. StateEnded closes the hit windows.
 */
#include "battle/combat/projectiles/ProjectileState.h"

#include "battle/combat/HitWindow.h"
#include "battle/combat/projectiles/ProjectileLauncher.h"
#include "battle/combat/triggers/CollisionControllerTrigger.h"
#include "battle/data/SkillInitiativeData.h"
#include "battle/fighters/CharacterQueries.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/Weapon.h"
#include "core/FixedPointFields.h"
#include "core/UtilExTools.h"
#include "engine/As.h"
#include "engine/base/Format.h"
#include "lockstep/loop/Tick.h"

namespace battle {
namespace {

// Prints the raw integers of the fixed-point numbers, so that no rounding in the text hides a
// small difference between two dumps.
std::string Raw(std::string_view label, const LVector3& v) {
  return engine::Format("{0}:({1},{2},{3}) ", label, v.x.RawValue(), v.y.RawValue(), v.z.RawValue());
}

// Copies how the projectile finds and faces its target, from its state or from a `ProjectileFollow`.
void CopyTargeting(auto& flight, const auto& source) {
  // The source may be of either type because both name these fields alike.
  // `historyTargetsFilterMode` is not copied, so a search during homing still filters by the
  // state's own setting.
  flight.overrideTarget = source.overrideTarget;
  flight.targetFindMode = source.targetFindMode;
  flight.targetFindRadius = source.targetFindRadius;
  flight.faceToMoveDir = source.faceToMoveDir;
}

}  // namespace

void ProjectileState::Describe(engine::TypeBuilder<ProjectileState>& type) {
  using Self = ProjectileState;
  type.Base<ProjectileRecoverAmmoState>().Base<ProjectileContacts>();
  // `flight` and `player` are left out since Init sets them for each flight.
  type.Fields<&Self::attackInfos, &Self::getAttackEfficiencyFromOwner, &Self::batchProjectiles,
              &Self::duration, &Self::speed, &Self::acceleration, &Self::moveMode, &Self::faceToMoveDir,
              &Self::targetOffset, &Self::autoTargetOffset, &Self::overrideTarget, &Self::targetFindMode,
              &Self::targetFindRadius, &Self::endDistanceToOwner, &Self::parabolaInfo, &Self::parabolaOffest,
              &Self::historyTargetsFilterMode>();
}

// Reads the target through `projController`, so callers must have made sure that there is a
// controller.
bool ProjectileState::HasTarget() const {
  return UtilEx::IsValid(target());
}

// ---- Entry

void ProjectileState::Init(AIBehaviors& fsm, const InitParam* param) {
  ProjectileRecoverAmmoState::Init(fsm, param);
  // Replaces the whole struct, so that no homing, timer or direction of an earlier flight is left
  // over.
  flight = Flight();
  flight.duration = duration;
  flight.speed = speed;
  flight.moveMode = moveMode;
  CopyTargeting(flight, *this);
  flight.parabola = parabolaInfo;
  for (ProjectileAttackInfo& info : attackInfos) HitWindow::Reset(info);
  if (!projController || !projectile) return;
  // Must be set before the follow data is read below and before PlaceAtStart, whose parabola takes
  // its aim from the player.
  player = engine::As<Player>(owner());
  // Has to come before the return speed is worked out, because that divides by the stretched
  // duration.
  StretchByCharge();
  const bool canFollow = moveMode == MoveMode::MoveForward || moveMode == MoveMode::MoveForwardToTarget ||
                         moveMode == MoveMode::MoveForwardToTargetInitPos;
  // Homing is open only to modes that fly forward. The data is copied, so the flight keeps the
  // times and targeting it had at the launch.
  if (canFollow && player && player->projectileFollowData) flight.follow = *player->projectileFollowData;
  // A negative speed is just a mark here: the real speed is chosen so that the flight ends one
  // unit from the owner. At a distance of 7 and a duration of 2 seconds it is (1 - 7) / 2 = -3,
  // which takes a projectile facing away 6 units backwards if there is no acceleration. A duration
  // of zero would divide by zero, so then the speed stays as set.
  if (speed < LFloat::zero && owner() && flight.duration != LFloat::zero) {
    const LFloat away = (owner()->transform3D()->position() - Pose().position()).magnitude();
    flight.speed = (LFloat::one - away) / flight.duration;
  }
  // The height must be read before PlaceAtStart moves the projectile, and PlaceAtStart already
  // adds the offset.
  flight.offset = autoTargetOffset ? LVector3::up * Pose().position().y : targetOffset;
  // The new target must be known before PlaceAtStart, which aims at it. If none is found, the
  // initial target position stays the one given at the launch.
  if (overrideTarget) {
    FightableCharacter* const found = GetProjectileTarget();
    projController->ResetTarget(found);
    if (found) projController->launch.targetInitPos = found->transform3D()->position();
  }
  // Taken before PlaceAtStart, so dumps show where the launcher put the projectile.
  flight.initOldPos = Pose().position();
  PlaceAtStart();
}

void ProjectileState::StretchByCharge() {
  const ShotCharge& charge = projController->launch.charge;
  if (charge.powerType != StoragePowerType::Range || charge.value == LFloat::zero) return;
  // A full charge of 1 multiplies the duration by `maxMultiple`, and smaller charges lie in
  // between. A duration of 2 with a multiple of 3 and a charge of 0.5 gives 2 * (1 + 2 * 0.5) = 4
  // seconds.
  flight.duration = duration * (LFloat::one + (charge.maxMultiple - LFloat::one) * charge.value);
}

// Does the part of each mode that happens once. AttachToTargetOnce and PlaceToTargetInitPos have
// no case in Move, so the place they get here is where they stay.
void ProjectileState::PlaceAtStart() {
  switch (moveMode) {
    case MoveMode::AttachToTargetOnce:
      if (HasTarget()) Pose().position(target()->transform3D()->position() + flight.offset);
      break;
    case MoveMode::MoveForwardToTarget:
      if (HasTarget()) Pose().LookAt(*target()->transform3D());
      break;
    case MoveMode::MoveForwardToTargetInitPos:
      if (!HasTarget()) break;
      // Unlike DirectionTo, this keeps the height difference, so the projectile can climb or sink.
      // It flies to where the target was at the launch, while the LookAt below turns it to where
      // the target is now. Without a target, Move sets the direction from the projectile's facing
      // instead.
      flight.initDir =
          (projController->launch.targetInitPos - Pose().position() + flight.offset).normalized();
      Pose().LookAt(*target()->transform3D());
      break;
    case MoveMode::PlaceToTargetInitPos:
      Pose().position(projController->launch.targetInitPos + flight.offset);
      break;
    case MoveMode::ParabolicMotion:
      InitParabolicMotionParams();
      break;
    default:
      break;
  }
}

// Sets up the arc, which starts at the owner plus `parabolaOffest` and not at the projectile's
// pose. Without an owner the duration stays as Init set it.
void ProjectileState::InitParabolicMotionParams() {
  if (!owner()) return;
  flight.parabolaDir = owner()->transform3D()->forward();
  flight.parabolaInitPos = owner()->transform3D()->position() + parabolaOffest;
  flight.parabolaTimer = LFloat::zero;
  // The factor scales the throw: 1 for owners that are no players, otherwise how far the skill
  // stick is pushed.
  LFloat factor = LFloat::one;
  if (player) {
    factor = player->GetInputManager().SkillAxis().magnitude();
    // With an idle stick or under AI control, the distance to an opponent replaces the stick. An
    // opponent 6 units away with a `moveRange` of 10 gives 0.6. If no opponent is found or the
    // range is zero, the stick's value stays.
    if (factor == LFloat::zero || player->aiEnabled()) {
      const FightableCharacter* aim = player->lockedOpponent();
      if (!UtilEx::IsValid(aim)) {
        aim = FactionManager::Instance->FindLOpponent(player.Get(), {}, parabolaInfo.moveRange,
                                                      CharacterFindMode::Closest);
      }
      if (aim && parabolaInfo.moveRange != LFloat::zero) {
        const LVector3 way = aim->transform3D()->position() - player->transform3D()->position();
        factor = way.magnitude() / parabolaInfo.moveRange;
      }
    }
  }
  // Replaces the set duration and any stretching by charge, so the arc decides when PreAction ends
  // the flight. The call goes to the copy in `flight`, from which ParabolicMove takes its speeds.
  flight.duration = flight.parabola.CalculMoveTime(factor) + LFloat::FromRaw(1000);
}

// All searches share `targets`, since they never nest.
FightableCharacter* ProjectileState::GetProjectileTarget() {
  static FactionManager::Fighters targets;
  // Filter mode None means no search at all, so a projectile that overrides its target needs one
  // of the other modes to find one.
  if (historyTargetsFilterMode == HistoryTargetsFilterMode::None || !owner()) return nullptr;
  targets.clear();
  FactionManager::Instance->GetLOpponents(owner(), targets, true);
  const auto& history = projController->historyTargets;
  // Drops fighters that this projectile has already had as targets. This must happen before the
  // new target is recorded below, or the choice would be filtered out as well.
  std::erase_if(targets, [&](FightableCharacter* fighter) {
    return !fighter->IsValid() || std::ranges::find(history, fighter) != history.end();
  });
  FightableCharacter* const found = UtilEx::FindCharacter(targets, owner()->transform3D()->position(),
                                                          flight.targetFindRadius, flight.targetFindMode);
  // Both modes filter in the same way and differ only in how the choice is recorded. `found` can
  // be null here.
  if (historyTargetsFilterMode == HistoryTargetsFilterMode::ExcludeLastHistoryTargets) {
    projController->AddOnceHistoryTarget(found);
  } else {
    projController->AddHistoryTarget(found);
  }
  return found;
}

// ---- Each tick

bool ProjectileState::PreAction(AIBehaviors& fsm) {
  // The comparison is strict, so a tick at exactly the full duration still runs.
  if (!ProjectileRecoverAmmoState::PreAction(fsm) || stateTime > flight.duration) return false;
  if (flight.moveMode == MoveMode::ParabolicMotion) return parabolaInfo.IsVaild();
  // The other modes end by time alone. A projectile that flew to its owner and rebounded counts
  // among them, since Rebound changes the mode in `flight`.
  if (flight.moveMode != MoveMode::FollowOwner) return true;
  if (!owner()) return false;
  // Ignore the height, which never changes.
  LVector3 way = owner()->transform3D()->position() - Pose().position();
  way.y = LFloat::zero;
  // Ends the return once the owner is near enough: with the default of 1, a distance of exactly 1
  // already ends it.
  return way.magnitude() > endDistanceToOwner;
}

void ProjectileState::DoAction(AIBehaviors& fsm) {
  ProjectileRecoverAmmoState::DoAction(fsm);
  // The base class may have ended the step, and then nothing may move or hit any more.
  if (IsStepOver()) return;
  Move(fsm);
  DoAttack();
  // A hit may have ended the step, and then no further projectiles start.
  if (!IsStepOver()) LaunchBatches(Pose());
}

void ProjectileState::Move(AIBehaviors&) {
  // The arc is a function of time, so speed, acceleration and homing play no part in it.
  if (flight.moveMode == MoveMode::ParabolicMotion) return ParabolicMove();
  // Computed anew from the state's time: a speed of 10 with an acceleration of -4 is 2 after two
  // seconds. MoveBy and the dumps read the result.
  flight.finalSpeed = flight.speed + acceleration * stateTime;
  // This also skips the attach modes below, so they need a speed other than zero to keep up,
  // although its size doesn't matter to them.
  if (flight.finalSpeed == LFloat::zero) return;
  // Comes before the switch because it may change the mode and the target for this same tick.
  if (flight.follow) UpdateFollow();
  switch (flight.moveMode) {
    case MoveMode::MoveForward:
      return MoveBy(Pose().forward(), false);
    case MoveMode::FollowTarget:
    case MoveMode::MoveForwardToTarget:
      // If the target is lost, the projectile flies straight on in the direction it last faced.
      return MoveBy(HasTarget() ? DirectionTo(target()->transform3D()->position()) : Pose().forward(), true);
    case MoveMode::FollowOwner:
      if (owner()) MoveBy(DirectionTo(owner()->transform3D()->position()), false);
      return;
    case MoveMode::MoveForwardToTargetInitPos:
      // Overwrites the stored direction, so once the target is lost the projectile goes where it
      // faces.
      if (!HasTarget()) flight.initDir = Pose().forward();
      return MoveBy(flight.initDir, false);
    case MoveMode::AttachToTarget:
      if (HasTarget()) Pose().position(target()->transform3D()->position() + flight.offset);
      return;
    case MoveMode::AttachToOwner:
      if (owner()) Pose().position(owner()->transform3D()->position() + flight.offset);
      return;
    default:
      return;
  }
}

// The horizontal direction: the projectile keeps its height.
LVector3 ProjectileState::DirectionTo(const LVector3& place) const {
  LVector3 way = place - Pose().position() + flight.offset;
  way.y = LFloat::zero;
  // Right above or below the goal no horizontal way is left, and a zero vector has no direction,
  // so the projectile keeps its heading.
  return way == LVector3::zero ? Pose().forward() : way.normalized();
}

void ProjectileState::MoveBy(const LVector3& direction, bool face) {
  // A negative final speed moves the projectile against `direction`, while the turn below still
  // faces it along `direction`.
  Pose().position(Pose().position() + direction * flight.finalSpeed * kTick);
  if (face && flight.faceToMoveDir) Pose().LookRotation(direction);
}

// Starts and ends homing: a status effect of the owner makes the projectile follow a target between
// `startTime` and `endTime` of the flight.
void ProjectileState::UpdateFollow() {
  // Both ends belong to the window.
  const bool active = flight.follow->startTime <= stateTime && stateTime <= flight.follow->endTime;
  // Acts only when the window opens or closes. So the search runs once, and a projectile that
  // rebounds while homing stays on its new straight course.
  if (active == flight.following) return;
  flight.following = active;
  if (!active) {
    // Homing ends in straight flight, whichever forward mode the projectile started in.
    flight.moveMode = MoveMode::MoveForward;
    CopyTargeting(flight, *this);
    return;
  }
  flight.moveMode = MoveMode::FollowTarget;
  // Must come before the search below, which takes its radius and find mode from `flight`.
  CopyTargeting(flight, *flight.follow);
  if (!flight.overrideTarget) return;
  projController->ResetTarget(GetProjectileTarget());
  projController->AddHistoryTarget(target());
}

void ProjectileState::ParabolicMove() {
  // Advanced first, so the projectile leaves its starting point in the first tick.
  flight.parabolaTimer += kTick;
  const LFloat t = flight.parabolaTimer;
  const LFloat along = flight.parabola.vCos * t;
  // The height comes from the whole elapsed time and not from adding up steps, so rounding errors
  // of single steps don't pile up in the position. With `vSin` 10 and `gravity` 10 it is 10 - 5 =
  // 5 after one second and 20 - 20 = 0 after two.
  const LFloat up = flight.parabola.vSin * t - flight.parabola.gravity * t * t / LFloat::two;
  LVector3 place = flight.parabolaDir * along + LVector3::up * up + flight.parabolaInitPos;
  // Keeps the projectile just above height zero. If the arc would go lower, it slides on
  // horizontally until its time is over.
  if (place.y <= LFloat::EPSILON) place.y = LFloat::EPSILON;
  Pose().position(place);
}

// Keep the sums of times in `float`: fixed-point sums round differently and could move a hit by a tick.
void ProjectileState::DoAttack() {
  for (size_t i = 0; i < attackInfos.size(); ++i) {
    // Checked before each attack, because a hit of the one before may have ended the step.
    if (IsStepOver()) return;
    ProjectileAttackInfo& info = attackInfos[i];
    info.attackIndex = static_cast<int32_t>(i);
    info.stateName = projController->launch.characterStateName;
    info.getAttackEfficiencyFromOwner = getAttackEfficiencyFromOwner;
    const ShotCharge& charge = projController->launch.charge;
    const bool hurtsMore = charge.powerType == StoragePowerType::Hurt;
    // A charge that lengthens the flight must not raise the damage too, so the attack sees a
    // charge only if its type is Hurt.
    info.storageValue = hurtsMore ? charge.value : LFloat::zero;
    info.maxStoreMultiple = hurtsMore ? charge.maxMultiple : LFloat::zero;
    // Each finished loop shifts the window by one interval. With a start of 0.2, an end of 0.4, an
    // interval of 0.5 and two loops done, the window runs from 1.2 to 1.4.
    const float offset = info.loopIntervalTime * static_cast<float>(info.loopedTimes);
    const LFloat begin = LFloat(info.startTime + offset);
    const LFloat end = LFloat(offset + info.endTime);
    const bool ended =
        HitWindow::Step(info, *projController, IsTimeJustMatched(begin), IsTimeJustMatched(end), [&] {
          if (getAttackEfficiencyFromOwner) info.attackSkillType = AttackSkillType::RangedSkill;
        });
    // Counting the loop is what moves the window on to its next round. A negative `loopEndTime`
    // sets no limit; otherwise a window that ends at or after that time is the last.
    if (ended && (info.loopEndTime < 0 || stateTime < LFloat(info.loopEndTime))) ++info.loopedTimes;
  }
}

void ProjectileState::LaunchBatches(const VTTransform& from) {
  for (const BatchProjectileInfoByTime& info : batchProjectiles) {
    if (IsTimeJustMatched(LFloat(info.startTime))) {
      // Hands on this projectile's own launch data, so the new ones start with the same target
      // position and charge.
      ProjectileLauncher::GenerateBatch(info, from, projController->launch);
    }
  }
}

// ---- Walls

bool ProjectileState::Rebound(CollisionAttackController::CollisionMask layer, const VTTransform& other) {
  // Only the first trigger decides about rebounds. If it is missing or its mask doesn't include
  // the layer, the flight stays untouched.
  auto* const trigger =
      triggers.empty() ? nullptr : engine::As<CollisionControllerTrigger>(triggers.front().Get());
  if (!trigger || !HasAny(trigger->reBoundCollisionMask, layer)) return false;
  ++trigger->reboundCount;
  // Mirror the flight's direction across the wall's long side.
  const LFloat half = LFloat(180);
  const LFloat full = LFloat(360);
  const LFloat yaw = Pose().rotation().eulerAngles().y;
  // This is 2 * yaw - 180. The branches below make it the turn that takes the yaw to 180 - yaw at
  // a wall along the world's X axis, and to -yaw at one along Z. A yaw of 30 gives -120 here:
  // along X the turn becomes 120 and the new yaw 150, along Z it becomes 300 and the new yaw 330.
  LFloat turn = yaw - (half - yaw);
  const float wall = std::fmod(other.rotation().eulerAngles().y.ToFloat(), 180.0f);
  // Treats the wall as lying along the nearer axis, so one turned by 20 degrees counts as not
  // turned.
  const bool alongX = (wall >= 0 && wall <= 45) || (wall >= 135 && wall <= 180);
  const LVector3 scale = other.scale();
  // The wall runs along X if its longer side does: the local X side when it is hardly turned, the
  // local Z side when it is turned by about 90 degrees. Equal sides count as a wall along Z.
  if ((alongX && scale.x > scale.z) || (!alongX && scale.x < scale.z)) {
    if (turn > full) {
      turn = full - turn;
    } else if (turn > -full) {
      turn = -turn;
    }
  } else if (turn > full) {
    turn = half - (turn - full);
  } else if (turn > -full) {
    turn = half - turn;
  }
  // The other modes would steer the projectile back to their goal, so only straight flight keeps
  // the mirrored course.
  flight.moveMode = MoveMode::MoveForward;
  Pose().Rotate(LFloat::zero, turn, LFloat::zero);
  return true;
}

// ---- Exit, loading, dumps

void ProjectileState::StateEnded(AIBehaviors& fsm) {
  // Closes windows that are still open when the flight is cut short.
  for (ProjectileAttackInfo& info : attackInfos) {
    if (projController) HitWindow::Stop(info, *projController);
  }
  ProjectileRecoverAmmoState::StateEnded(fsm);
}

void ProjectileState::CollectProjectiles(std::vector<const engine::SceneObject*>& found) const {
  // The list may name a template twice if two batches share it.
  for (const BatchProjectileInfoByTime& info : batchProjectiles) found.push_back(info.projectile.Get());
}

void ProjectileState::CollectFXs(std::set<std::string>& names) const {
  ProjectileRecoverAmmoState::CollectFXs(names);
  for (const ProjectileAttackInfo& info : attackInfos) {
    CharacterUtils::PreloadHitOnFXs(names, info.hitOnEffectProvider.Get());
  }
}

void ProjectileState::Dump(engine::JsonObject& json) {
  ProjectileRecoverAmmoState::Dump(json);
  // The step along the projectile's facing, which differs from the real movement in modes that fly
  // one way and face another.
  const LVector3 way = projectile ? Pose().forward() * flight.finalSpeed * kTick : LVector3();
  json.Set("stateTime", stateTime.RawValue());
  json.Set("finalSpeed", flight.finalSpeed.RawValue());
  json.Set("moveLenX", way.x.RawValue());
  json.Set("moveLenY", way.y.RawValue());
  json.Set("moveLenZ", way.z.RawValue());
}

void ProjectileState::DumpBuffer(std::string& text) const {
  ProjectileRecoverAmmoState::DumpBuffer(text);
  // Everything below needs the controller or the pose, so without them the text ends with the base
  // class's part.
  if (!projController || !projectile) return;
  text += Raw("porjectpos", flight.initOldPos);
  text += Raw("tarInitPos", projController->launch.targetInitPos);
  if (HasTarget()) text += Raw("tarPos", target()->transform3D()->position());
  text += Raw("actualOffset", flight.offset);
  text += Raw("initDir", flight.initDir);
  text += Raw("forward", Pose().forward());
  text += Raw("moveLen", Pose().forward() * flight.finalSpeed * kTick);
  text += engine::Format("finalSpeed:{0} stateTime:{1} ", flight.finalSpeed.RawValue(), stateTime.RawValue());
}

}  // namespace battle
