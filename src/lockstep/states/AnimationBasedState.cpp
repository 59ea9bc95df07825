/*
 * Counts an animation's time in fixed point and plays a state's effects, sounds and camera by it.
 * `Init` finds the receiver, the clip player and the clip, then restarts the counters; if a lookup
 * fails, `clip_` stays empty and `PreAction` returns false. In a tick, `PreAction` advances the
 * time and derives the frame, `DoAction` plays what is due at that frame, and `PostAction` must
 * follow, as it makes this frame the previous one. `StateEnded` stops the effects, sounds and
 * camera.
 */
#include "lockstep/states/AnimationBasedState.h"

#include <algorithm>

#include "core/FixedPointFields.h"
#include "engine/base/Log.h"
#include "lockstep/loop/Tick.h"
#include "lockstep/states/AIBehaviors.h"
#include "lockstep/states/StateComponent.h"
#include "math/LMath.h"

namespace battle {

using engine::Log;

void AnimationBasedState::Describe(engine::TypeBuilder<AnimationBasedState>& type) {
  using Self = AnimationBasedState;
  engine::AddTypes<StateFX, AudioInfo, AnimatorVariable, MaxLoopTimesMode, AIAnimationState,
                   LayeredAnimationReceiver, AnimationClips>();
  type.Base<GameObjectBaseState>();
  type.Fields<&Self::stateFXs, &Self::audioInfos, &Self::customizedCamera, &Self::animatorValues,
              &Self::maxAnimLoopTimes, &Self::allowLoop, &Self::loopChangeState, &Self::loopBeginFrame,
              &Self::loopEndFrame, &Self::maxLoopTimes, &Self::modeOnReachMax>();
}

// ---- Entry

void AnimationBasedState::Init(AIBehaviors& fsm, const InitParam* param) {
  GameObjectBaseState::Init(fsm, param);
  clip_.reset();
  if (!FindAnimation(fsm)) return;
  curAnimationIdx_ = CalcAnimIdx();
  if (!ResetAiAnimState(fsm, curAnimationIdx_)) return;

  const int32_t oldFrame = std::exchange(curAnimFrame, 0);
  // Below frame 0, so that `IsFrameJustMatched(0)` still holds in the first tick: -1 < 0.
  prevAnimFrame = -1;
  animTime_ = curAnimTime = LFloat::zero;
  prevAnimTime = LFloat::negOne;
  animFrameDiff = 0;
  isAnimPlaying = true;
  // Has to precede `EnterLoop`, which sets it again if the loop goes on.
  receiver_->ignoreTransTime = false;
  if (allowLoop) EnterLoop(fsm, oldFrame);
  PlayCustomizedCamera();
}

bool AnimationBasedState::FindAnimation(const AIBehaviors& fsm) {
  const engine::SceneObject& object = fsm.GetSceneObject();
  if (!receiver_) receiver_ = object.GetComponentInChildren<LayeredAnimationReceiver>();
  if (!receiver_) {
    Log::Error("No legacyAnimationCallback component is found for [{0}] of game object [{1}]",
               GetType().GetShortName(), object.GetName());
    return false;
  }
  if (!animation_) animation_ = object.GetComponentInChildren<AnimationClips>();
  if (!animation_) {
    Log::Error("No animation component is found for [{0}] of game object [{1}]", GetType().GetShortName(),
               object.GetName());
    return false;
  }
  return true;
}

bool AnimationBasedState::ResetAiAnimState(AIBehaviors& fsm, int32_t animationIdx) {
  const auto index = static_cast<size_t>(animationIdx);
  // An index outside the list falls back to the animation used last; the cast turns a negative
  // index into a huge one.
  AIAnimationState* const chosen =
      index < animationStates.size() ? animationStates[index].Get() : aiAnimState_.Get();
  if (!chosen) {
    Log::Error("No animation state is found for [{0}] of game object [{1}]", GetType().GetShortName(),
               fsm.GetSceneObject().GetName());
    return false;
  }
  const std::optional<AnimationClips::Clip> clip = animation_->FindClip(chosen->name, chosen->layer);
  if (!clip) {
    if (logOnMissAnim()) {
      Log::Error("Cannot find the animation [{0}] when running in the state [{1}] of the game object [{2}]",
                 chosen->name, name, fsm.GetSceneObject().GetName());
    }
    return false;
  }
  // The members change only once the clip is found, so a failed `SwitchAnimation` leaves the
  // current animation and its length in place.
  aiAnimState_ = chosen;
  clip_ = clip;
  animation_->SetTime(chosen->name, chosen->layer, 0);
  totalAnimTime = chosen->length;
  totalAnimFrame = (kFrameRate * chosen->length).Ceil();
  return true;
}

void AnimationBasedState::SwitchAnimation(AIBehaviors& fsm, int32_t animationIdx) {
  // The index is stored even if the switch then fails, so asking for the same missing clip again
  // returns here and logs no second error.
  if (std::exchange(curAnimationIdx_, animationIdx) == animationIdx) return;
  if (!clip_ || !animation_ || !ResetAiAnimState(fsm, animationIdx)) return;
  animation_->SetTime(aiAnimState_->name, aiAnimState_->layer, curAnimTime.ToFloat());
  fsm.PlayAnimation(aiAnimState_.Get());
}

void AnimationBasedState::EnterLoop(const AIBehaviors& fsm, int32_t oldFrame) {
  if (!loopChangeState) {
    if (loopState) StartAtLoop();
    return;
  }
  const bool goesOn =
      fsm.GetPreviousState() == this && oldFrame >= loopBeginFrame && oldFrame <= loopEndFrame;
  if (!goesOn) {
    stateLoopedTimes = 0;
    onNewStateLoop(-1);
    return;
  }
  // With `maxLoopTimes` 2 the count goes 1, 2 and then stays at 2, or returns to 0 with `Repeat`.
  // `onNewStateLoop` gets the count from before this step.
  const int32_t lastTimes = stateLoopedTimes++;
  if (stateLoopedTimes > maxLoopTimes)
    stateLoopedTimes = modeOnReachMax == MaxLoopTimesMode::Repeat ? 0 : maxLoopTimes;
  StartAtLoop();
  onNewStateLoop(lastTimes);
  receiver_->ignoreTransTime = true;
}

void AnimationBasedState::StartAtLoop() {
  // `PreAction` derives the frame from `animTime_`, so setting only the frame would send the next
  // tick back to the start.
  curAnimFrame = loopBeginFrame;
  animTime_ = loopBeginFrame / kFrameRate;
  animation_->SetTime(aiAnimState_->name, aiAnimState_->layer, (kTick * loopBeginFrame).ToFloat());
}

void AnimationBasedState::DoLoop(AIBehaviors& fsm) {
  // `Init` alone restarts the section; `InitState` would also initialise the triggers and play the
  // animation again.
  if (loopState && curAnimFrame >= loopEndFrame) Init(fsm, &initParam);
}

void AnimationBasedState::PlayRandomAnimation(AIBehaviors& fsm) {
  if (aiAnimState_ && clip_) fsm.PlayAnimation(animationStates);
}

void AnimationBasedState::ChangeVars(AIBehaviors& fsm) {
  // Must come first, so that this state's changes start from 0 or false: `IncreaseBy` 2 on a
  // variable of 5 gives 2, not 7.
  for (AiBehaviorVariable& variable : fsm.userVariables) variable.Reset();
  GameObjectBaseState::ChangeVars(fsm);
}

// ---- Ticks

bool AnimationBasedState::PreAction(AIBehaviors& fsm) {
  GameObjectBaseState::PreAction(fsm);
  if (!animation_ || !clip_ || !isAnimPlaying || !aiAnimState_) return false;

  // At speed 2 a tick covers two frames. A clip of 1 s that doesn't loop, with a transition time
  // of 0.2 s, stops counting as playing at 0.8 s.
  animTime_ += kTick * aiAnimState_->speed;
  // The cross-fade to the next animation starts before this one ends.
  const LFloat fade = loopState
                          ? LFloat::zero
                          : Lockstep::Math::LMath::Max(aiAnimState_->defaultTransitionTime, LFloat::zero);
  // Takes effect in the next tick: this one still runs the state's action.
  if (animTime_ >= totalAnimTime - fade && !clip_->loops) isAnimPlaying = false;

  curAnimTime = animTime_;
  curAnimFrame = (animTime_ * kFrameRate).ToInt();
  // The time of a looping clip isn't wrapped, so the quotient counts repetitions: with a limit of
  // 2 and a length of 1.5 s, this turns false at 3 s.
  return maxAnimLoopTimes <= LFloat::zero || curAnimTime / totalAnimTime < maxAnimLoopTimes;
}

void AnimationBasedState::DoAction(AIBehaviors& fsm) {
  PlayFXs(fsm);
  PlayAudios(fsm);
}

void AnimationBasedState::PostAction(AIBehaviors&) {
  prevAnimTime = curAnimTime;
  // The first tick's -1 counts as 0 here; otherwise reaching frame 1 would give a difference of 2.
  animFrameDiff = curAnimFrame - std::max(prevAnimFrame, 0);
  prevAnimFrame = curAnimFrame;
}

void AnimationBasedState::PlayFXs(AIBehaviors& fsm) {
  StateComponent::PlayFX(fsm.GetSceneObject(), curAnimFrame, stateFXs);
}
void AnimationBasedState::StopFXs(int32_t curFrame) {
  StateComponent::StopFX(stateFXs, curFrame);
}
void AnimationBasedState::PlayAudios(AIBehaviors& fsm) {
  StateComponent::PlayAudio(fsm.GetSceneObject(), curAnimFrame, stateTime.ToFloat(), audioInfos,
                            totalAnimFrame);
}
void AnimationBasedState::StopAudios(int32_t curFrame) {
  StateComponent::StopAudio(audioInfos, curFrame);
}

void AnimationBasedState::PauseAnim(int32_t) {
  if (!animation_ || !aiAnimState_) return;
  const float speed = animation_->GetSpeed(aiAnimState_->name, aiAnimState_->layer);
  // Already paused: storing this 0 would lose the speed that `ResumeAnim` has to restore.
  if (speed == 0) return;
  speedOnPause_ = speed;
  animation_->SetSpeed(aiAnimState_->name, aiAnimState_->layer, 0);
}

void AnimationBasedState::ResumeAnim() {
  if (speedOnPause_ == 0 || !animation_ || !aiAnimState_) return;
  animation_->SetSpeed(aiAnimState_->name, aiAnimState_->layer, std::exchange(speedOnPause_, 0.0f));
}

// ---- End

void AnimationBasedState::OnStateFinished(AIBehaviors& fsm) {
  GameObjectBaseState::OnStateFinished(fsm);
  // The state may have been entered again, and the camera belongs to that entry then.
  if (!IsStepOver()) StopCustomizedCamera();
}

void AnimationBasedState::StateEnded(AIBehaviors&) {
  // If it stayed set, an entry with `allowLoop` but without `loopChangeState` would start inside
  // the loop section.
  loopState = false;
  StopCustomizedCamera();
  StopFXs(curAnimFrame);
  StopAudios(curAnimFrame);
  if (receiver_) receiver_->ignoreTransTime = false;
}

void AnimationBasedState::OnDestroyed() {
  camera_.Abort();
  StateComponent::StopFX(stateFXs);
  StateComponent::StopAudio(audioInfos);
}

void AnimationBasedState::PlayCustomizedCamera() {
  if (customizedCamera) camera_.Play(*customizedCamera, *this);
}

}  // namespace battle
