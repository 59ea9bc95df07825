// The state in which a character walks to an object of the scene.
#pragma once

#include "battle/fighters/CharacterBaseState.h"

namespace battle {

class MoveToState : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<MoveToState>& type);
  engine::Ref<BaseState> callbackState;  // state to enter afterwards; may be null
  engine::Ref<engine::Transform> targetTr;
  engine::Vector3 offsetToTarget;
  bool relativeOffset = false;  // `offsetToTarget` is in the target's local coordinates
  float adjustedDistanceThresholdToTarget = 0;

  bool HasGoal() const override { return true; }
  void Setup(engine::Transform* target, engine::Vector3 offset, bool relative, float distanceThreshold,
             BaseState* next);
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;
  void OnStateFinished(AIBehaviors& fsm) override;

 protected:
  void OnMoveToCompleted(bool reached) final;
  // Called once when the walk ends; `reached` is false if the character gave up.
  virtual void OnArrived(bool /*reached*/) {}
  bool IsMoveCompleted() const { return moveCompleted_; }

 private:
  bool IsTargetThere() const;
  bool moveCompleted_ = false;
};

// Walks a player to another object for scripts.
class PlayerMoveToState final : public MoveToState {
 public:
  static void Describe(engine::TypeBuilder<PlayerMoveToState>& type);
  // The player's state "MoveTo"; null without one.
  static PlayerMoveToState* Of(const Character& player);

  float distanceThreshold = 1.5f;  // gap left between the player's body and the target's

  // Runs `finishCallback` on arrival, or once the target is gone.
  void Setup(engine::Transform& self, engine::Transform& target, std::function<void()> finishCallback);
  // Whether a walk of `player` to `target` would end at once.
  bool IsBeside(const Character& player, const engine::Transform& target) const;
  void OnStateFinished(AIBehaviors& fsm) override;

 protected:
  void OnArrived(bool reached) override;

 private:
  float GetGap(const engine::Transform& self, const engine::Transform& target) const;

  std::function<void()> finishCallback_;
};

}  // namespace battle
