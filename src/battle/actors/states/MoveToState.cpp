/*
 * Walks a character to an object of the scene until it arrives, gives up or loses the target.
 * `Setup` stores the goal, `Init` records it in `initParam`, and `DoAction` aims the walk at the
 * target's present place each time, so a moving target is followed. `OnMoveToCompleted` marks the
 * end, `PreAction` reports it, and `OnStateFinished` enters the next state. The player's variant
 * keeps a gap that depends on both bodies and informs a script through a callback.
 */
#include "battle/actors/states/MoveToState.h"

#include "collision/ColliderLookup.h"
#include "collision/SimulatedPose.h"
#include "core/FixedPointFields.h"
#include "engine/As.h"
#include "lockstep/loop/StepGuard.h"
#include "math/LMathExtension.h"

namespace battle {

using Lockstep::Collision::SimulatedPose;
using Lockstep::Math::LMathExtension;

void MoveToState::Describe(engine::TypeBuilder<MoveToState>& type) {
  using Self = MoveToState;
  type.Base<CharacterBaseState>()
      .Fields<&Self::callbackState, &Self::targetTr, &Self::offsetToTarget, &Self::relativeOffset,
              &Self::adjustedDistanceThresholdToTarget>();
}

// Call this before the state is entered, as `Init` copies the goal into the parameters. The mark
// of a completed walk is reset there, not here.
void MoveToState::Setup(engine::Transform* target, engine::Vector3 offset, bool relative,
                        float distanceThreshold, BaseState* next) {
  targetTr = target;
  offsetToTarget = offset;
  relativeOffset = relative;
  adjustedDistanceThresholdToTarget = distanceThreshold;
  callbackState = next;
}

void MoveToState::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  // The same state object serves one walk after another, so the mark left by the last one must be
  // cleared.
  moveCompleted_ = false;
  if (!targetTr) return;
  if (const auto* const other = targetTr->GetComponent<Character>()) {
    initParam.SetInt(other->networkID());
  } else {
    initParam.SetStr(targetTr->GetSceneObject().GetName());
  }
  initParam.SetBool(relativeOffset);
  initParam.SetVec3(offsetToTarget);
}

// Only simulated objects are active or not on all devices alike.
bool MoveToState::IsTargetThere() const {
  return targetTr && (targetTr->GetSceneObject().IsActiveSelf() || !targetTr->GetComponent<GameplayObject>());
}

bool MoveToState::PreAction(AIBehaviors& fsm) {
  return CharacterBaseState::PreAction(fsm) && IsTargetThere() && !moveCompleted_;
}

void MoveToState::DoAction(AIBehaviors& fsm) {
  CharacterBaseState::DoAction(fsm);
  if (IsStepOver() || !targetTr) return;
  // A locked fighter stands, even if it couldn't enter "Idle".
  if (fightableCharacter && fightableCharacter->IsHeldFrom(*this)) return;
  const SimulatedPose target(*targetTr);
  // A relative offset of (0, 0, 2) stays 2 units along the target's own z axis as it turns.
  // Otherwise it lies along the world's z axis.
  const engine::Vector3 offset = relativeOffset ? target.GetFloatRotation() * offsetToTarget : offsetToTarget;
  WalkTo(LMathExtension::ToLVector3(target.GetFloatPosition() + offset));
  // The threshold applies to the distance from the target itself, not from the offset point. With
  // a threshold of 2, a character 1.5 units from the target has arrived, wherever the offset point
  // lies.
  const engine::Vector3 way = target.GetFloatPosition() - character->SimulatedPosition();
  if (way.Length() <= adjustedDistanceThresholdToTarget) OnMoveToCompleted(true);
}

void MoveToState::OnMoveToCompleted(bool reached) {
  // After a lock or a teleport the next step walks on.
  if (!reached && IsWalkStopped()) return;
  // The end can be reported by `DoAction` and by the walk itself. Only the first report after
  // `Init` gets through to `OnArrived`.
  if (!std::exchange(moveCompleted_, true)) OnArrived(reached);
}

void MoveToState::OnStateFinished(AIBehaviors& fsm) {
  CharacterBaseState::OnStateFinished(fsm);
  if (callbackState && !IsStepOver()) fsm.ChangeActiveState(callbackState.Get(), nullptr);
}

// ---- Players

void PlayerMoveToState::Describe(engine::TypeBuilder<PlayerMoveToState>& type) {
  type.Base<MoveToState>();
  type.Fields<&PlayerMoveToState::distanceThreshold>();
}

PlayerMoveToState* PlayerMoveToState::Of(const Character& player) {
  return engine::As<PlayerMoveToState>(player.GetStateByName("MoveTo"));
}

static float BodyRadiusOf(const engine::SceneObject& object) {
  // A simulated object is measured by its first collider, other objects by what the scene object
  // offers.
  const auto* const simulated = object.GetComponent<GameplayObject>();
  return simulated ? CommonExtern::GetColliderRadius(simulated->GetFirstCollider())
                   : CommonExtern::GetColliderRadius(object);
}

float PlayerMoveToState::GetGap(const engine::Transform& self, const engine::Transform& target) const {
  // With the default threshold of 1.5 and radii of 0.5 and 0.7, the walk ends once the two
  // positions are 2.7 units apart.
  return distanceThreshold + BodyRadiusOf(self.GetSceneObject()) + BodyRadiusOf(target.GetSceneObject());
}

bool PlayerMoveToState::IsBeside(const Character& player, const engine::Transform& target) const {
  // Same distance and gap as in a walk started by `Setup`, so that the answer agrees with what
  // `DoAction` would decide.
  const engine::Vector3 way = SimulatedPose(target).GetFloatPosition() - player.SimulatedPosition();
  return way.Length() <= GetGap(player.GetTransform(), target);
}

void PlayerMoveToState::Setup(engine::Transform& self, engine::Transform& target,
                              std::function<void()> finishCallback) {
  // The gap is computed once, so a body that changes its size during the walk doesn't alter it.
  // Passing null clears any earlier `callbackState`.
  MoveToState::Setup(&target, {}, false, GetGap(self, target), nullptr);
  finishCallback_ = std::move(finishCallback);
}

// A walk that was given up is already marked as completed, with `reached` false, so its callback
// doesn't run here either.
void PlayerMoveToState::OnStateFinished(AIBehaviors& fsm) {
  // Only the target's end can have ended this walk. Scripts would wait for the arrival in vain.
  if (!IsMoveCompleted()) OnArrived(true);
  MoveToState::OnStateFinished(fsm);
}

void PlayerMoveToState::OnArrived(bool reached) {
  // Call a copy: the callback may set up the next walk, which replaces the member.
  if (reached && finishCallback_) GuardStep(*this, std::function(finishCallback_));
}

}  // namespace battle
