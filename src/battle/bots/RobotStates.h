// States of bots: choose between attack and flight, start an attack, walk to a target.
#pragma once

#include <optional>

#include "battle/bots/RobotAI.h"
#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/VTMoveAgentAI.h"
#include "engine/LifeRef.h"

namespace battle {

// The state in which a bot chooses: its first step changes to "AttackAI" or "RunAway".
class RobotActionAIState final : public GameObjectBaseState {
 public:
  static void Describe(engine::TypeBuilder<RobotActionAIState>& type) { type.Base<GameObjectBaseState>(); }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;

 private:
  engine::Ref<Player> aiPlayer_;
  engine::Ref<RobotAI> robotAI_;
};

// The state in which a bot begins an attack or a skill.
class RobotAttackState final : public CharacterBaseState {
 public:
  enum class DoAttackType : int32_t { Normal, Skill };
  static void Describe(engine::TypeBuilder<RobotAttackState>& type);
  DoAttackType doAttackType = DoAttackType::Normal;

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;

 private:
  const SkillInitiativeData& GetData() const;
  engine::Ref<RobotAI> robotAI_;
  bool hasState_ = false;
};

// The state in which a bot walks to food, a weapon, grass, a fighter, its base or a fixed point.
class RobotFollowState : public CharacterBaseState {
 public:
  enum class TargetType : int32_t { Food, Grass, Opponent, Friend, Weapon, Base, SpecialPoint };
  static void Describe(engine::TypeBuilder<RobotFollowState>& type);
  TargetType targetType = TargetType::Food;
  LVector3 specialPoint;
  LFloat randomRadius;

  bool HasGoal() const override { return true; }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;
  void Dump(engine::JsonObject& json) override;
  void DumpBuffer(std::string& text) const override;
  bool GoesFor(const Pickup* pickup) const { return !isFinished && pickup_ == pickup; }

 protected:
  void GetMoveTarget();
  void OnMoveToCompleted(bool reached) override;

 private:
  // The goal if it is the bot's base or a special point.
  std::optional<LVector3> GetFixedPlace() const;

  engine::Ref<RobotAI> robotAI_;
  engine::LifeRef<VTTransform> moveTarget_;
  engine::LifeRef<Pickup> pickup_;
  LVector3 place_;  // `specialPoint` plus a random distance, drawn at each entry into the state
  bool isCompleted_ = false;
};

// The state in which a bot walks to a rune. Runes are pickups of the kind food.
class RobotFollowRuneState final : public RobotFollowState {
 public:
  static void Describe(engine::TypeBuilder<RobotFollowRuneState>& type) { type.Base<RobotFollowState>(); }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
};

// The state in which a bot walks only during some frames of the animation, as a frog leaps.
class RobotFrogFollowState final : public RobotFollowState {
 public:
  static void Describe(engine::TypeBuilder<RobotFrogFollowState>& type);
  bool durationMove = false;
  int32_t moveStartFrame = 0;
  int32_t moveEndFrame = 0;

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;
  bool PreAction(AIBehaviors& fsm) override;

 private:
  void SetMovable(bool movable);
  engine::Ref<VTMoveAgentAI> moveAI_;
};

}  // namespace battle
