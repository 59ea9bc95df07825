// Walks a character to an object of the scene.
#pragma once

#include "battle/fighters/CharacterBaseState.h"

namespace battle {

class MoveToState : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<MoveToState>& type);
  engine::Ref<BaseState> callbackState;  // follows when it has finished; may be none
  engine::Ref<engine::Transform> targetTr;
  engine::Vector3 offsetToTarget;
  bool relativeOffset = false;  // as the target stands
  float adjustedDistanceThresholdToTarget = 0;

  void Setup(engine::Transform* target, engine::Vector3 offset, bool relative, float distanceThreshold,
             BaseState* next);
  // As near as the walk brings the character. Needs a target.
  bool IsTargetNear(const Character& walker) const;

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;
  void OnStateFinished(AIBehaviors& fsm) override;

 protected:
  void OnMoveToCompleted(bool reached) final;
  // Once in each entry.
  virtual void OnArrived(bool /*reached*/) {}

 private:
  bool moveCompleted_ = false;
};

// As scripts walk a player up to somebody.
class PlayerMoveToState final : public MoveToState {
 public:
  static void Describe(engine::TypeBuilder<PlayerMoveToState>& type);
  // The player's own, null without one.
  static PlayerMoveToState* Of(const Character& player);

  float distanceThreshold = 1.5f;  // between the two bodies

  // `finishCallback` is called on arrival.
  void Setup(engine::Transform& self, engine::Transform& target, std::function<void()> finishCallback);

 protected:
  void OnArrived(bool reached) override;

 private:
  std::function<void()> finishCallback_;
};

}  // namespace battle
