/*
 * Drives an attack at a target that is chosen once, when the state starts. Init finds the target
 * and remembers where it stood; in each tick DoAction then updates the warning sign, moves the
 * attacker and turns it, and PreAction ends the attack as soon as the target is no longer valid.
 * `DeadAttackState` builds on this for a fighter that dies as it attacks: it is put to death after
 * the target is found, and the state lasts at least for `duration`.
 */
#include "battle/combat/states/AttackStateAI.h"

#include "battle/combat/states/LifeStates.h"
#include "battle/fighters/FactionManager.h"
#include "core/FixedPointFields.h"
#include "core/UtilExRandom.h"
#include "core/UtilExTools.h"
#include "lockstep/loop/Tick.h"
#include "lockstep/states/StateComponent.h"

namespace battle {

// ---- Entry

void AttackStateAI::Init(AIBehaviors& fsm, const InitParam* param) {
  // Cleared before the base class runs, so that an Init that stops early leaves no target of the
  // last attack behind.
  target_ = nullptr;
  targetInitialPos_ = UtilEx::INVALID_POS;
  AttackStateEx::Init(fsm, param);
  if (!IsAttacking()) return;
  target_ = FindTarget();
  if (!target_) return;
  targetInitialPos_ = target_->transform3D()->position();
  // A target is needed to get here, so an attack that finds none makes no random draw for its
  // rotation.
  if (facingMode != FacingMode::LookAtTargetOnceImmediately) {
    ChooseRotation();
  } else if (moveAgent()) {
    moveAgent()->LookAt(targetInitialPos_);
  }
  initParam.SetInt(target_->networkID());
}

FightableCharacter* AttackStateAI::FindTarget() const {
  FactionManager::Predicate filter;
  if (targetFilterMode != TargetFilterMode::None) {
    filter = [this](const FightableCharacter& candidate) {
      // The comparison turns the test round: OwnsBuff accepts fighters with the effect, the other
      // filter mode those without it.
      return candidate.ContainsStatusEffect(targetFilterBuffName) ==
             (targetFilterMode == TargetFilterMode::OwnsBuff);
    };
    // A locked opponent is the only one that the search finds, so release one that the filter rejects. A
    // rejected friend stays locked, for healers.
    const FightableCharacter* const locked = FactionManager::GetLockedOpponent(*fightableCharacter);
    if (locked && !filter(*locked)) fightableCharacter->lockedOpponent(nullptr);
  }
  return FactionManager::Instance->FindLTarget(fightableCharacter.Get(), filter, targetFindRadius,
                                               targetFindMode);
}

// Draws the random direction even in facing modes that don't rotate, so that all later random draws stay the
// same.
void AttackStateAI::ChooseRotation() {
  const bool clockwise = rotationDirection == RotationDirection::Random
                             ? UtilEx::RandomRange(0, 2) == 0
                             : rotationDirection == RotationDirection::Clockwise;
  // The two axes are opposite, so Face can use the same `rotationSpeed` for both directions.
  rotationAxis_ = clockwise ? LVector3::up : -LVector3::up;
}

// ---- Each tick

bool AttackStateAI::PreAction(AIBehaviors& fsm) {
  // Called first and kept in a variable, so that the base class does its work for the tick even if
  // the target is gone.
  const bool goesOn = AttackStateEx::PreAction(fsm);
  return goesOn && UtilEx::IsValid(target_.Get());
}

void AttackStateAI::OnStateFinished(AIBehaviors& fsm) {
  AttackStateEx::OnStateFinished(fsm);
  // No frame follows that would close them. Windows may stay open after the animation on purpose, but not
  // when the attack ends for lack of a target.
  if (!IsStepOver() && !UtilEx::IsValid(target_.Get())) CloseWindows();
}

void AttackStateAI::DoAction(AIBehaviors& fsm) {
  AttackStateEx::DoAction(fsm);
  if (IsStepOver()) return;
  // Comes before the check for a target, because a sign on the attacker itself must still start
  // and end without one.
  if (enableSign) UpdateSign();
  if (!target_ || !moveAgent()) return;
  // A locked character stays where it is but still turns.
  if (!character->locked) Follow();
  Face();
}

void AttackStateAI::UpdateSign() {
  if (IsFrameJustMatched(signInfo.startFrame)) {
    FightableCharacter* const marked =
        signInfo.targetMode == SignInfo::TargetMode::Self ? fightableCharacter.Get() : target_.Get();
    if (marked) signInfo.Play(*marked);
  }
  const auto isReached = [&](int32_t frame) {
    // End frames that don't lie after the start frame are ignored. With a start of 5 and an end of
    // 0, the sign stays until the state ends.
    return frame > signInfo.startFrame && IsFrameJustMatched(frame);
  };
  if (isReached(signInfo.followEndFrame)) signInfo.StopFollowing();
  if (isReached(signInfo.endFrame)) signInfo.Destroy();
}

// Moves the attacker towards its target, in each tick by a part of the remaining distance.
void AttackStateAI::Follow() {
  // The start frame belongs to the window and the end frame doesn't: 10 and 20 cover frames 10 to
  // 19. An end at or before the start means that the window has no end.
  const bool inWindow = followTarget && curAnimFrame >= followInfo.startFrame &&
                        (followInfo.endFrame <= followInfo.startFrame || curAnimFrame < followInfo.endFrame);
  if (!inWindow) return;
  const LVector3 way = target_->transform3D()->position() - character->transform3D()->position();
  // `movementSpeed` is a share of the distance per second, so the attacker slows down as it comes
  // closer. If a tick were 0.05 seconds, a speed of 2 would cover 1 of 10 units, and 0.9 of the
  // remaining 9 in the next tick.
  moveAgent()->Move(way * movementSpeed * kTick);
}

void AttackStateAI::Face() {
  const LVector3 own = character->transform3D()->position();
  const LVector3 place = target_->transform3D()->position();
  switch (facingMode) {
    case FacingMode::LookAtTargetAlwaysImmediately:
      return moveAgent()->LookAt(place);
    case FacingMode::LookAtTargetOnce:
      // Aims at the place where the target stood at the start. The direction is still worked out
      // in each tick, since the attacker itself may move.
      return moveAgent()->RotateTowards(targetInitialPos_ - own, rotationSpeed);
    case FacingMode::LookAtTargetByFrame:
      // Follows the target with its eyes up to `lookingFrame` and then keeps its direction, which
      // gives the target time to step aside.
      if (curAnimFrame >= lookingFrame) return;
      [[fallthrough]];
    case FacingMode::LookAtTargetAlways:
      return moveAgent()->RotateTowards(place - own, rotationSpeed);
    case FacingMode::RotateByTime:
      // `rotationTime` is the moment when the turn ends, not its length: a begin of 1 and a
      // `rotationTime` of 3 turn for two seconds.
      if (stateTime < rotationTimeBegin || stateTime >= rotationTime) return;
      [[fallthrough]];
    case FacingMode::Rotate:
      return moveAgent()->Rotate(rotationAxis_, rotationSpeed);
    // LookAtTargetOnceImmediately also ends up here, as Init has already turned the attacker.
    default:
      return;
  }
}

// ---- Exit, dumps

void AttackStateAI::StateEnded(AIBehaviors& fsm) {
  if (enableSign) signInfo.Destroy();
  AttackStateEx::StateEnded(fsm);
}

void AttackStateAI::Dump(engine::JsonObject& json) {
  AttackStateEx::Dump(json);
  if (target_) json.Set("attack_target", target_->networkID());
}

// ---- The sign that warns of the attack

void AttackStateAI::SignInfo::Play(FightableCharacter& character) {
  Destroy();  // remove the last warning sign: a looping attack restarts without StateEnded
  // Replaces just the BaseFX part of `playing_` and leaves the setting `baseFX` unchanged.
  // `keepOnEnd` is set afterwards, so the copy can't overwrite it.
  static_cast<BaseFX&>(playing_) = baseFX;
  playing_.keepOnEnd = keepFXOnEnd;
  StateComponent::PlayFX(character.GetSceneObject(), 0, {&playing_, 1});
}

void AttackStateAI::SignInfo::StopFollowing() const {
  // There is nothing to release if the sign hasn't been played or no effect player exists.
  if (playing_.run && EffectPlayer::current) {
    EffectPlayer::current->StopFollowing(playing_.run->played);
  }
}

void AttackStateAI::SignInfo::Destroy() {
  // Must also cope with a sign that isn't playing, because Play calls it before the first one.
  StateComponent::StopFX({&playing_, 1}, 0);
}

// ---- Death

void DeadAttackState::Describe(engine::TypeBuilder<DeadAttackState>& type) {
  type.Base<AttackStateAI>().Fields<&DeadAttackState::duration>();
}

void DeadAttackState::Init(AIBehaviors& fsm, const InitParam* param) {
  AttackStateAI::Init(fsm, param);
  // Dies only after the base class has found the target and started the attack. If the attack
  // didn't start, the fighter isn't put to death here.
  if (IsAttacking() && DieIn(fsm, *fightableCharacter)) LayToRest(*fightableCharacter);
}

bool DeadAttackState::PreAction(AIBehaviors& fsm) {
  const bool goesOn = AttackStateAI::PreAction(fsm);
  // The state lasts until both the attack and `duration` are over: with a duration of 3, an attack
  // of 2 seconds is held until 3, and one of 5 runs its full length. Losing the target doesn't
  // shorten `duration` either.
  return fightableCharacter && (goesOn || stateTime < duration);
}

void DeadAttackState::OnStateFinished(AIBehaviors& fsm) {
  AttackStateAI::OnStateFinished(fsm);
  // Skipped if the base class has already ended the step.
  if (fightableCharacter && !IsStepOver()) fightableCharacter->OnDeadStateEnd();
}

// ---- Description

void AttackStateAI::FollowInfo::Describe(engine::TypeBuilder<FollowInfo>& type) {
  type.Fields<&FollowInfo::startFrame, &FollowInfo::endFrame>();
}

void AttackStateAI::SignInfo::Describe(engine::TypeBuilder<SignInfo>& type) {
  using Self = SignInfo;
  // `playing_` is left out because it belongs to the running sign and is filled by Play.
  type.Fields<&Self::baseFX, &Self::startFrame, &Self::endFrame, &Self::followEndFrame, &Self::targetMode,
              &Self::keepFXOnEnd>();
}

void AttackStateAI::Describe(engine::TypeBuilder<AttackStateAI>& type) {
  using Self = AttackStateAI;
  type.Base<AttackStateEx>()
      .Fields<&Self::facingMode, &Self::lookingFrame, &Self::rotationDirection, &Self::rotationTimeBegin,
              &Self::rotationTime, &Self::followTarget, &Self::followInfo, &Self::enableSign, &Self::signInfo,
              &Self::targetFilterMode, &Self::targetFilterBuffName, &Self::targetFindMode,
              &Self::targetFindRadius>();
}

}  // namespace battle
