/*
 * Moves AI characters away from an opponent, after another character, or to places of the stage.
 * Init chooses the goal, PreAction ends the state once the goal is reached or lost, and where
 * there is a DoAction it renews the movement. The walks report their end through
 * OnMoveToCompleted, which sets the flag that PreAction reads. AIMoveTarget supplies places to
 * walk to and retires once a living player has come near.
 */
#include "battle/bots/AIStates.h"

#include "battle/fighters/CharacterQueries.h"
#include "battle/fighters/FactionManager.h"
#include "battle/room/Room.h"
#include "collision/SimulatedPose.h"
#include "core/FixedPointFields.h"
#include "core/UtilExRandom.h"
#include "engine/As.h"
#include "engine/scene/physics/EngineCollider.h"
#include "lockstep/loop/Tick.h"

namespace battle {

using Lockstep::Collision::SimulatedPose;

void FleeStateEx::MoveToInfo::Describe(engine::TypeBuilder<MoveToInfo>& type) {
  type.Fields<&MoveToInfo::distanceToTargetMin, &MoveToInfo::distanceToTargetMax>();
}

void FleeStateEx::Describe(engine::TypeBuilder<FleeStateEx>& type) {
  using Self = FleeStateEx;
  type.Base<CharacterBaseState>().Fields<&Self::facingMode, &Self::moveMode, &Self::moveToInfo>();
}

void PatrolPointStateEx::Describe(engine::TypeBuilder<PatrolPointStateEx>& type) {
  type.Base<CharacterBaseState>();
  type.Fields<&PatrolPointStateEx::targetName>();
}

void FollowStateEx::Describe(engine::TypeBuilder<FollowStateEx>& type) {
  type.Base<CharacterBaseState>().Fields<&FollowStateEx::targetType>();
}

// ---- FleeStateEx

void FleeStateEx::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  moveTarget_ = {};
  // MoveTo starts as completed, so each early return below ends the state at the next PreAction.
  // MoveAway isn't affected and, without an opponent, runs along the current forward direction.
  moveCompleted_ = moveMode == MoveMode::MoveTo;
  if (!character) return;
  moveDir_ = character->transform3D()->forward();
  const FightableCharacter* const opponent = FindLOpponent({}, {}, CharacterFindMode::Closest);
  if (!opponent || !moveAgent()) return;
  const LVector3 danger = opponent->transform3D()->position();
  moveDir_ = character->transform3D()->position() - danger;
  moveDir_.y = LFloat::zero;
  // Height is dropped first, so an offset of (3, 1, 4) becomes (0.6, 0, 0.8). A character exactly
  // above or on its opponent has no direction left and takes the fixed forward one.
  moveDir_ = moveDir_ == LVector3() ? LVector3::forward : moveDir_.normalized();
  moveAgent()->LookTo(facingMode == FacingMode::FaceToTarget ? -moveDir_ : moveDir_);
  if (moveMode != MoveMode::MoveTo) return;
  constexpr int32_t kAttempts = 10;
  const LFloat drawn = UtilEx::RandomRange(moveToInfo.distanceToTargetMin, moveToInfo.distanceToTargetMax);
  // The trip through float can round the drawn value, so leaving it out could change the place
  // that is chosen.
  const LFloat distance(drawn.ToFloat());
  // The distance counts from the opponent, not from the character. If no valid place is found, the
  // walk counts as completed.
  moveCompleted_ =
      !VTCharacterMoveAgent::CalcValidPosition(danger, distance, moveDir_, kAttempts, moveTarget_);
}

bool FleeStateEx::PreAction(AIBehaviors& fsm) {
  return CharacterBaseState::PreAction(fsm) && !character->locked &&
         !(moveMode == MoveMode::MoveTo && moveCompleted_);
}

void FleeStateEx::DoAction(AIBehaviors& fsm) {
  CharacterBaseState::DoAction(fsm);
  if (IsStepOver() || !moveAgent()) return;
  if (moveMode == MoveMode::MoveTo) return WalkTo(moveTarget_);
  // The length of one step is speed times tick: a speed of 4 and a tick of 0.05 would give 0.2.
  moveAgent()->Move(moveDir_ * GetRealTimeSpeed() * kTick);
}

void FleeStateEx::StateEnded(AIBehaviors& fsm) {
  if (moveAgent()) moveAgent()->Stop();
  CharacterBaseState::StateEnded(fsm);
}

// ---- FollowStateEx

void FollowStateEx::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  isCompleted_ = false;
  target_ = nullptr;
  if (!fightableCharacter) return;
  if (targetType == TargetType::Opponent) {
    target_ = FindLOpponent({}, {}, CharacterFindMode::Closest);
  } else if (targetType == TargetType::Friend) {
    target_ = FactionManager::Instance->FindLFriend(fightableCharacter.Get(), {}, CharacterFindMode::Closest);
  } else if (targetType == TargetType::Owner) {
    target_ = fightableCharacter->GetOwner();
  }
  if (target_) initParam.SetInt(target_->networkID());
}

bool FollowStateEx::PreAction(AIBehaviors& fsm) {
  // A missing friend or owner ends the state here, as does a target that becomes invalid later.
  // DoAction relies on this and uses `target_` unchecked.
  return CharacterBaseState::PreAction(fsm) && !isCompleted_ && UtilEx::IsValid(target_.Get()) &&
         character->autoMovable();
}

void FollowStateEx::DoAction(AIBehaviors& fsm) {
  CharacterBaseState::DoAction(fsm);
  // The position is read again on each step because the target may move.
  if (!IsStepOver()) WalkTo(target_->transform3D()->position());
}

void FollowStateEx::StateEnded(AIBehaviors& fsm) {
  if (moveAgent()) moveAgent()->Stop();
  CharacterBaseState::StateEnded(fsm);
}

void FollowStateEx::Dump(engine::JsonObject& json) {
  CharacterBaseState::Dump(json);
  if (!target_) return;
  const LVector3 position = target_->transform3D()->position();
  // Raw fixed-point values keep differences that a conversion to float could round away.
  json.Set("target.x", position.x.RawValue());
  json.Set("target.y", position.y.RawValue());
  json.Set("target.z", position.z.RawValue());
}

// ---- Walks to places of the stage

void PatrolPointStateEx::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  // Counts as reached until a walk really starts, so a missing place, move agent or valid position
  // ends the state at PreAction.
  isTargetReached_ = true;
  const engine::SceneObject* const place =
      Room::current ? Room::current->FindSceneObject(targetName) : nullptr;
  if (!place || !moveAgent()) return;
  LVector3 target;
  if (!VTCharacterMoveAgent::CalcValidPosition(SimulatedPose(place->GetTransform()).GetPosition(), target))
    return;
  // Cleared before WalkTo: if the walk completes during that call, OnMoveToCompleted must have the
  // last word.
  isTargetReached_ = false;
  WalkTo(target);
}

bool PatrolPointStateEx::PreAction(AIBehaviors& fsm) {
  return CharacterBaseState::PreAction(fsm) && !isTargetReached_;
}

void FindAIMoveTargetState::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  targetReached_ = false;
  target_ = nullptr;
  if (!Room::current || !character) return;
  float least = 0;
  for (const auto& place : Room::current->aiMoveTargets) {
    if (!place || !place->IsAvaiable()) continue;
    const engine::Vector3 position = SimulatedPose(place->GetTransform()).GetFloatPosition();
    const float distance = (position - character->SimulatedPosition()).Length();
    // The first available place is taken whatever its distance. After that only a strictly nearer
    // one replaces it: of distances 7, 4 and 4, the second wins.
    if (target_ && distance >= least) continue;
    target_ = place;
    least = distance;
  }
}

bool FindAIMoveTargetState::PreAction(AIBehaviors& fsm) {
  // Availability isn't tested again here, so a place that a player reaches first remains the goal.
  return CharacterBaseState::PreAction(fsm) && target_ && character->autoMovable() && !targetReached_;
}

void FindAIMoveTargetState::DoAction(AIBehaviors& fsm) {
  CharacterBaseState::DoAction(fsm);
  if (IsStepOver()) return;
  WalkTo(SimulatedPose(target_->GetTransform()).GetPosition());
}

void FindAIMoveTargetState::StateEnded(AIBehaviors& fsm) {
  if (moveAgent()) moveAgent()->Stop();
  CharacterBaseState::StateEnded(fsm);
}

void AIMoveTarget::LookWhoIsThere() {
  // Once finished, the place stays finished, even if the player leaves again.
  if (isFinished_ || !IsEnabledInMatch(*this)) return;
  const auto* const shape = GetComponent<engine::EngineCollider>();
  const LFloat radius = shape ? LFloat(shape->GetReach()) : LFloat::FromRaw(2000);
  const LVector3 place = SimulatedPose(GetTransform()).GetPosition();
  // Stops at the first match. Other fighters and dead players don't count, so AI characters can't
  // use up a place by arriving there.
  isFinished_ = std::ranges::any_of(Battlefield::current->GetFightableCharacters(), [&](const auto& fighter) {
    const auto* const player = engine::As<Player>(fighter.Get());
    return player && !player->isDead && UtilEx::IsLCharacterInRadius(player, place, radius);
  });
}

}  // namespace battle
