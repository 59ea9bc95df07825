// The state in which a character hops around the nearest opponent, by default facing it.
#pragma once

#include "battle/actors/states/PatrolStateEx.h"
#include "engine/LifeRef.h"

namespace battle {

class SatelliteState final : public PatrolStateEx {
 public:
  enum class FacingMode : int32_t { FaceToTarget, FaceToMoveDir };
  // Direction of a hop; selects the state's animation.
  enum class Dir : int32_t { Front, Back, Left, Right };
  static void Describe(engine::TypeBuilder<SatelliteState>& type);

  FacingMode facingMode = FacingMode::FaceToTarget;
  LFloat moveFactorCrosswise = LFloat::one;  // factor on the speed of sideways hops
  bool useStateMoveSpeedForMonsterPlayer = false;

  LFloat GetRealTimeSpeed() const override;
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;
  void StateEnded(AIBehaviors& fsm) override;
  void PlayRandomAnimation(AIBehaviors& fsm) override;

 protected:
  void SetupPatrolInfo(Character& owner) override;
  LFloat GetWalkSpeed() const override;

 private:
  bool FacesTarget() const;
  Dir CalcDir() const;

  bool hadTarget_ = false;
  bool hopsSideways_ = false;
  engine::LifeRef<FightableCharacter> target_;
};

}  // namespace battle
