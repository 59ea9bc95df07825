// A state timed by an animation. It counts the animation's time itself: in fixed-point seconds, and in frames
// that last one tick at speed 1. Derived states use that time. The rendered animation only follows.
#pragma once

#include "lockstep/states/AnimationLayer.h"
#include "lockstep/states/AnimatorVariable.h"
#include "lockstep/states/CustomizedCamera.h"
#include "lockstep/states/Effects.h"
#include "lockstep/states/GameObjectBaseState.h"

namespace battle {

class AnimationBasedState : public GameObjectBaseState {
 public:
  enum class MaxLoopTimesMode : int32_t { StayMax = 0, Repeat = 1 };

  static void Describe(engine::TypeBuilder<AnimationBasedState>& type);

  std::vector<StateFX> stateFXs;
  std::vector<AudioInfo> audioInfos;
  engine::Ref<engine::SceneObject> customizedCamera;
  std::vector<AnimatorVariable> animatorValues;
  LFloat maxAnimLoopTimes;  // above 0: the state ends after this many repetitions

  // If `allowLoop` is set, the animation repeats its section from `loopBeginFrame` to `loopEndFrame`.
  bool allowLoop = false;
  bool loopChangeState = true;  // true: loops if the state is entered from itself; false: if `loopState`
  int32_t loopBeginFrame = 0;
  int32_t loopEndFrame = 0;
  int32_t maxLoopTimes = 0;  // limit of `stateLoopedTimes`; `modeOnReachMax` tells what follows
  MaxLoopTimesMode modeOnReachMax = MaxLoopTimesMode::StayMax;
  bool loopState = false;  // set while the animation's loop section repeats without a change of state

  // Animation frames and times of this tick and the last one; `prevAnimFrame` is -1 in the first tick.
  int32_t curAnimFrame = 0;
  int32_t prevAnimFrame = 0;
  LFloat curAnimTime;
  LFloat prevAnimTime;
  int32_t animFrameDiff = 0;
  LFloat totalAnimTime;
  int32_t totalAnimFrame = 0;
  int32_t stateLoopedTimes = 0;
  bool isAnimPlaying = false;

  // Whether the animation has reached the frame or time in this tick, not earlier.
  bool IsFrameJustMatched(int32_t frame) const { return curAnimFrame >= frame && prevAnimFrame < frame; }
  bool IsAnimTimeJustMatched(LFloat time) const { return curAnimTime >= time && prevAnimTime < time; }
  // At the end of the loop section, enters the state again without leaving it.
  void DoLoop(AIBehaviors& fsm);
  // Pauses the rendered animation for a hit; simulated time goes on.
  void PauseAnim(int32_t frames);
  void ResumeAnim();

  void PlayCustomizedCamera();
  void StopCustomizedCamera() { camera_.Stop(); }

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;
  void PostAction(AIBehaviors& fsm) override;
  void OnStateFinished(AIBehaviors& fsm) override;
  void PlayRandomAnimation(AIBehaviors& fsm) override;
  void ChangeVars(AIBehaviors& fsm) override;
  void OnDestroyed() override;

 protected:
  virtual bool logOnMissAnim() const { return true; }
  // Index of the animation to play when the state is entered.
  int32_t CalcAnimIdx() { return 0; }
  // Switches to another of the state's animations and keeps the current time. Without that animation the
  // current one continues.
  void SwitchAnimation(AIBehaviors& fsm, int32_t animationIdx);
  const AIAnimationState* GetCurrentAnimation() const { return aiAnimState_.Get(); }
  bool ResetAiAnimState(AIBehaviors& fsm, int32_t animationIdx);
  void PlayFXs(AIBehaviors& fsm);
  void StopFXs(int32_t curFrame);
  void PlayAudios(AIBehaviors& fsm);
  void StopAudios(int32_t curFrame);
  // Called on entry with `loopChangeState` set; gets the old `stateLoopedTimes` if the loop goes on, else -1.
  virtual void onNewStateLoop(int32_t /*lastTimes*/) {}

 public:
  // Added to the speed of the rendered animation only.
  virtual LFloat GetAnimationSpeedEnhancement() const { return LFloat::zero; }

 private:
  bool FindAnimation(const AIBehaviors& fsm);
  void EnterLoop(const AIBehaviors& fsm, int32_t oldFrame);
  void StartAtLoop();

  engine::Ref<LayeredAnimationReceiver> receiver_;
  engine::Ref<AnimationClips> animation_;
  engine::Ref<AIAnimationState> aiAnimState_;
  std::optional<AnimationClips::Clip> clip_;  // empty if the state was entered without an animation
  int32_t curAnimationIdx_ = 0;
  LFloat animTime_;
  float speedOnPause_ = 0;
  CustomizedCamera camera_;
};

}  // namespace battle
