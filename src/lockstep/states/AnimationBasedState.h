// A state whose course follows an animation. It keeps the animation's time itself, in fixed point, and counts
// it in frames of one tick at speed 1; whatever derived states do is timed by that. The animation shown is
// only told what to play.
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
  LFloat maxAnimLoopTimes;  // above 0: the state ends after so many passes

  // A section of the animation that goes on when the state follows itself.
  bool allowLoop = false;
  bool loopChangeState = true;
  int32_t loopBeginFrame = 0;
  int32_t loopEndFrame = 0;
  int32_t maxLoopTimes = 0;
  MaxLoopTimesMode modeOnReachMax = MaxLoopTimesMode::StayMax;
  bool loopState = false;  // asks for a loop without a change of state

  // In this tick and the one before; -1 before the first.
  int32_t curAnimFrame = 0;
  int32_t prevAnimFrame = 0;
  LFloat curAnimTime;
  LFloat prevAnimTime;
  int32_t animFrameDiff = 0;
  LFloat totalAnimTime;
  int32_t totalAnimFrame = 0;
  int32_t stateLoopedTimes = 0;
  bool isAnimPlaying = false;

  // Reached in this tick.
  bool IsFrameJustMatched(int32_t frame) const { return curAnimFrame >= frame && prevAnimFrame < frame; }
  bool IsAnimTimeJustMatched(LFloat time) const { return curAnimTime >= time && prevAnimTime < time; }
  // Enters the state again in place at the end of its loop section.
  void DoLoop(AIBehaviors& fsm);
  // Stops the picture while a hit is felt; the simulated time goes on.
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
  void Renew() override;
  void OnDestroyed() override;

 protected:
  virtual bool logOnMissAnim() const { return true; }
  // Which of the animations this entry plays.
  int32_t CalcAnimIdx() { return 0; }
  // Goes on in another of the animations, at the moment that this one has reached. When that one is missing,
  // this one plays on.
  void SwitchAnimation(AIBehaviors& fsm, int32_t animationIdx);
  const AIAnimationState* GetCurrentAnimation() const { return aiAnimState_.Get(); }
  bool ResetAiAnimState(AIBehaviors& fsm, int32_t animationIdx);
  void PlayFXs(AIBehaviors& fsm);
  void StopFXs(int32_t curFrame);
  void PlayAudios(AIBehaviors& fsm);
  void StopAudios(int32_t curFrame);
  // -1 for an entry that starts from the beginning.
  virtual void onNewStateLoop(int32_t /*lastTimes*/) {}

 public:
  // By how much faster than its speed the animation shows.
  virtual LFloat GetAnimationSpeedEnhancement() const { return LFloat::zero; }

 private:
  bool FindAnimation(const AIBehaviors& fsm);
  void EnterLoop(const AIBehaviors& fsm, int32_t oldFrame);
  void StartAtLoop();

  engine::Ref<LayeredAnimationReceiver> receiver_;
  engine::Ref<AnimationClips> animation_;
  engine::Ref<AIAnimationState> aiAnimState_;
  std::optional<AnimationClips::Clip> clip_;  // none while this entry plays nothing
  int32_t curAnimationIdx_ = 0;
  LFloat animTime_;
  float speedOnPause_ = 0;
  CustomizedCamera camera_;
};

}  // namespace battle
