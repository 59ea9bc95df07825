// The state in which a player moves as the stick points.
#pragma once

#include "battle/fighters/CharacterBaseState.h"

namespace battle {

class RunState : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<RunState>& type);
  bool isSkill = false;  // applies the status effects of the skill with the state's name

  StateKind GetKind() const override { return StateKind::Run; }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;
  void StateEnded(AIBehaviors& fsm) override;
};

// The state in which a player moves and turns only during some frames of each animation pass, as a frog
// leaps.
class RunStateFrog final : public RunState {
 public:
  struct DurationRotate {
    static void Describe(engine::TypeBuilder<DurationRotate>& type);
    int32_t rotateStartFrame = 0;
    int32_t rotateEndFrame = 0;
  };
  static void Describe(engine::TypeBuilder<RunStateFrog>& type);
  bool durationMove = false;  // true: moves from `moveStartFrame` to `moveEndFrame`; false: never
  int32_t moveStartFrame = 0;
  int32_t moveEndFrame = 0;
  std::vector<DurationRotate> durationRotates;

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void StateEnded(AIBehaviors& fsm) override;

 private:
  void PassGates(int32_t firstFrame);
};

}  // namespace battle
