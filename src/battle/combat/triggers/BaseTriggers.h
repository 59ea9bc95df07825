// Bases of triggers that test the character or player of their state machine.
#pragma once

#include "battle/fighters/Player.h"
#include "lockstep/states/BaseTrigger.h"

namespace battle {

class CharacterBaseTrigger : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<CharacterBaseTrigger>& type);
  void Init(AIBehaviors& fsm) override;

 protected:
  CharacterBaseTrigger() = default;
  engine::Ref<Character> character;
  engine::Ref<FightableCharacter> fightableCharacter;  // `character` as a fighter; null if it can't fight
};

class PlayerBaseTrigger : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<PlayerBaseTrigger>& type);
  void Init(AIBehaviors& fsm) override;
  // Whether the player is there and active.
  bool Evaluate(AIBehaviors& fsm) override;
  bool CanInvertResult() const override { return false; }
  // 0 in a state without an animation.
  static int32_t GetCurrentAnmFrame(const AIBehaviors& fsm);

 protected:
  PlayerBaseTrigger() = default;
  engine::Ref<Player> player;
};

}  // namespace battle
