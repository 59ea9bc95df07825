// The state in which a character waits `preTime`, jumps next to the nearest opponent, and then waits
// `postTime`.
#pragma once

#include "battle/fighters/CharacterBaseState.h"
#include "engine/LifeRef.h"

namespace battle {

class TeleportState final : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<TeleportState>& type);
  LFloat preTime;   // seconds
  LFloat postTime;  // seconds
  LFloat radiusToCenterMin = LFloat::one;
  LFloat radiusToCenterMax = LFloat::two;

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;

 private:
  void Teleport();

  engine::LifeRef<FightableCharacter> target_;
  bool teleportFinished_ = false;
};

}  // namespace battle
