// The state in which a character walks to a random place around its patrol centre, which is its place of
// birth or where it stands. The state machine enters the state again for the next walk.
#pragma once

#include "battle/fighters/CharacterBaseState.h"

namespace battle {

class PatrolStateEx : public CharacterBaseState {
 public:
  enum class CenterMode : int32_t { BornPosition, CurrentPosition };
  static void Describe(engine::TypeBuilder<PatrolStateEx>& type);

  CenterMode centerMode = CenterMode::BornPosition;
  LFloat patrolRadiusMin = LFloat::one;
  LFloat patrolRadiusMax = LFloat::two;
  // Range of the random angle in degrees, seen from the patrol centre, between the character's present place
  // and the next one.
  LFloat patrolAngleMin{60};
  LFloat patrolAngleMax{180};

  StateKind GetKind() const override { return StateKind::Patrol; }
  bool HasGoal() const override { return true; }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;

 protected:
  virtual void SetupPatrolInfo(Character& owner);
  void OnMoveToCompleted(bool /*reached*/) override { isTargetReached = true; }

  LVector3 patrolCenter;
  LVector3 targetPosition;
  bool isTargetReached = false;

 private:
  bool ChooseTarget();
};

}  // namespace battle
