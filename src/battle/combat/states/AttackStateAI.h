// An attack of monsters and bots: it chooses its target itself, turns to it in one of several ways and may
// show a sign that warns of it.
#pragma once

#include "battle/combat/AttackStateEx.h"
#include "engine/LifeRef.h"

namespace battle {

class AttackStateAI : public AttackStateEx {
 public:
  enum class FacingMode : int32_t {
    None,
    LookAtTargetOnceImmediately,
    LookAtTargetAlwaysImmediately,
    LookAtTargetOnce,
    LookAtTargetAlways,
    LookAtTargetByFrame,
    Rotate,
    RotateByTime
  };
  enum class RotationDirection : int32_t { Clockwise, Anticlockwise, Random };
  enum class TargetFilterMode : int32_t { None, OwnsBuff, NotOwnsBuff };
  // Frames in which the attacker keeps moving towards its target. Without an `endFrame` after `startFrame`
  // this lasts as long as the attack.
  struct FollowInfo {
    static void Describe(engine::TypeBuilder<FollowInfo>& type);
    int32_t startFrame = 0;
    int32_t endFrame = 0;
  };
  struct SignInfo {
    enum class TargetMode : int32_t { Self, AttackTarget };
    static void Describe(engine::TypeBuilder<SignInfo>& type);
    BaseFX baseFX;
    int32_t startFrame = 0;
    int32_t endFrame = 0;  // if not after `startFrame`, the warning sign lasts as long as the attack

    // The warning sign follows its character until this frame, or always if not after `startFrame`.
    int32_t followEndFrame = 0;
    TargetMode targetMode = TargetMode::Self;
    bool keepFXOnEnd = false;

    void Play(FightableCharacter& character);
    void StopFollowing() const;
    void Destroy();

   private:
    StateFX playing_;
  };
  static void Describe(engine::TypeBuilder<AttackStateAI>& type);

  FacingMode facingMode = FacingMode::LookAtTargetOnce;
  int32_t lookingFrame = 0;
  RotationDirection rotationDirection = RotationDirection::Clockwise;
  LFloat rotationTimeBegin;
  LFloat rotationTime = LFloat::one;
  bool followTarget = false;
  FollowInfo followInfo;
  bool enableSign = false;
  SignInfo signInfo;
  TargetFilterMode targetFilterMode = TargetFilterMode::None;
  std::string targetFilterBuffName;
  CharacterFindMode targetFindMode = CharacterFindMode::Closest;
  LFloat targetFindRadius = LFloat::FromRaw(100000000);

  FightableCharacter* GetAttackTarget() const override { return target_.Get(); }
  LVector3 GetAttackTargetInitPos() const override { return targetInitialPos_; }

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;
  void OnStateFinished(AIBehaviors& fsm) override;
  void StateEnded(AIBehaviors& fsm) override;
  void Dump(engine::JsonObject& json) override;

 private:
  FightableCharacter* FindTarget() const;
  void ChooseRotation();
  void UpdateSign();
  void Follow();
  void Face();

  engine::LifeRef<FightableCharacter> target_;
  LVector3 targetInitialPos_;
  LVector3 rotationAxis_;
};

// The last attack of a character, which is killed when the attack begins.
class DeadAttackState final : public AttackStateAI {
 public:
  static void Describe(engine::TypeBuilder<DeadAttackState>& type);
  LFloat duration;  // minimum seconds; the state also waits for the attack's end
  bool IsFinal() const override { return true; }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void OnStateFinished(AIBehaviors& fsm) override;
};

}  // namespace battle
