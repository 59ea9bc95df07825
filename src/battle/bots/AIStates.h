// States for the AI of monsters and bots: flee, follow a character, walk to places of the stage.
#pragma once

#include "battle/actors/states/PatrolStateEx.h"
#include "battle/room/ports/StageParts.h"
#include "engine/LifeRef.h"

namespace battle {

// The state in which a bot or monster stands and waits.
class IdleStateAI final : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<IdleStateAI>& type) { type.Base<CharacterBaseState>(); }
};

// The state in which a bot or monster runs away from its opponent.
class FleeStateEx final : public CharacterBaseState {
 public:
  enum class FacingMode : int32_t { FaceToTarget, BackToTarget };
  // MoveAway runs straight away from the opponent until the state ends; MoveTo runs to a place at a random
  // distance from the opponent and ends the state there.
  enum class MoveMode : int32_t { MoveAway, MoveTo };
  struct MoveToInfo {
    static void Describe(engine::TypeBuilder<MoveToInfo>& type);
    LFloat distanceToTargetMin = LFloat::one;
    LFloat distanceToTargetMax = LFloat::two;
  };
  static void Describe(engine::TypeBuilder<FleeStateEx>& type);
  FacingMode facingMode = FacingMode::FaceToTarget;
  MoveMode moveMode = MoveMode::MoveAway;
  MoveToInfo moveToInfo;

  bool IsWalk() const override { return true; }
  bool HasGoal() const override { return moveMode == MoveMode::MoveTo; }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;

 protected:
  void OnMoveToCompleted(bool) override { moveCompleted_ = true; }

 private:
  LVector3 moveDir_;
  LVector3 moveTarget_;
  bool moveCompleted_ = false;
};

// The state in which a bot or monster walks to its opponent, a friend or its owner.
class FollowStateEx final : public CharacterBaseState {
 public:
  enum class TargetType : int32_t { Opponent, Friend, Owner };
  static void Describe(engine::TypeBuilder<FollowStateEx>& type);
  TargetType targetType = TargetType::Opponent;

  bool HasGoal() const override { return true; }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;
  void Dump(engine::JsonObject& json) override;

 protected:
  void OnMoveToCompleted(bool) override { isCompleted_ = true; }

 private:
  engine::LifeRef<FightableCharacter> target_;
  bool isCompleted_ = false;
};

// The state in which a bot or monster walks to the scene object named `targetName`. Ends at once if there is
// none.
class PatrolPointStateEx final : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<PatrolPointStateEx>& type);
  std::string targetName;

  StateKind GetKind() const override { return StateKind::Patrol; }
  bool HasGoal() const override { return true; }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;

 protected:
  void OnMoveToCompleted(bool) override { isTargetReached_ = true; }

 private:
  bool isTargetReached_ = false;
};

// The state in which a bot or monster walks to the nearest AIMoveTarget that is still available.
class FindAIMoveTargetState final : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<FindAIMoveTargetState>& type) { type.Base<CharacterBaseState>(); }
  bool HasGoal() const override { return true; }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;

 protected:
  void OnMoveToCompleted(bool) override { targetReached_ = true; }

 private:
  engine::Ref<AIMoveTargetBase> target_;
  bool targetReached_ = false;
};

// A place of the stage that AI characters walk to until a player has been there.
class AIMoveTarget final : public AIMoveTargetBase {
 public:
  static void Describe(engine::TypeBuilder<AIMoveTarget>& type) { type.Base<AIMoveTargetBase>(); }
  bool IsAvaiable() const override { return AIMoveTargetBase::IsAvaiable() && !isFinished_; }
  void LookWhoIsThere() override;

 private:
  bool isFinished_ = false;
};

}  // namespace battle
