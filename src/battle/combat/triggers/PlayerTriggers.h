// Triggers that test a player: its keys, weapons and interactive objects.
#pragma once

#include "battle/combat/triggers/BaseTriggers.h"

namespace battle {

// Passes when the player's attack has finished, and then changes to an idle state.
class PlayerAttackEndTrigger final : public PlayerBaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<PlayerAttackEndTrigger>& type) { type.Base<PlayerBaseTrigger>(); }
  bool Evaluate(AIBehaviors& fsm) override;
  bool ChangeToTransitionState(AIBehaviors& fsm) override;
};

// Passes after the player has hit somebody with the attack of the state `checkState`, once for each hit.
class SpecifiedHitTrigger final : public PlayerBaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<SpecifiedHitTrigger>& type);
  engine::Ref<BaseState> checkState;
  bool Evaluate(AIBehaviors& fsm) override;
  void OnTaken() override { player->injuredCharacter = nullptr; }
};

// Passes while the player has the status.
class PlayerStatusTrigger final : public PlayerBaseTrigger {
 public:
  enum class Status : int32_t { None = 0, AIEnabled = 4 };
  static void Describe(engine::TypeBuilder<PlayerStatusTrigger>& type);
  Status status = Status::None;
  bool Evaluate(AIBehaviors& fsm) override;
};
constexpr bool IsFlags(PlayerStatusTrigger::Status) {
  return true;
}

// Passes when the player presses, holds or releases a battle key.
class BattleKeyStateTrigger final : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<BattleKeyStateTrigger>& type);
  BattleKeyType battleKeyType = BattleKeyType::Attack;
  BattleKeyState battleKeyState = BattleKeyState::KeyDown;
  void Init(AIBehaviors& fsm) override;
  bool Evaluate(AIBehaviors& fsm) override;
  void OnTaken() override;

 private:
  engine::Ref<Player> player_;
};

// Passes when the player presses the attack key at an interactive object, such as a TreasureBox. The state
// that follows is the one that `interactStateInfos` of GameGlobalSettings names for the object's type.
class PlayerInteractTrigger final : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<PlayerInteractTrigger>& type) { type.Base<BaseTrigger>(); }
  void Init(AIBehaviors& fsm) override;
  bool Evaluate(AIBehaviors& fsm) override;
  bool ChangeToTransitionState(AIBehaviors& fsm) override;
  void OnTaken() override { player_->GetInputManager().GetAttackPress().OnOpen(); }

 private:
  engine::Ref<Player> player_;
  std::string interStateName_;
};

// Passes when the number of rounds in the player's weapon compares as `compareMode` requires.
class AmmoCountTrigger final : public BaseTrigger {
 public:
  enum class CheckMode : int32_t { CheckCurrentWeapon, CheckSecondaryWeapon, CheckAny };
  enum class CompareMode : int32_t {
    Equal,
    LessThan,
    GreaterThan,
    LessThanOrEqual,
    GreaterThanOrEqual,
    BetweenInclusive,
    BetweenExclusive
  };
  static void Describe(engine::TypeBuilder<AmmoCountTrigger>& type);
  CheckMode checkMode = CheckMode::CheckCurrentWeapon;
  CompareMode compareMode = CompareMode::Equal;
  int32_t ammoCount = 0;
  LFloat switchWeaponProbability;  // from 0 to 1: chance to change weapons when the trigger passes
  void Init(AIBehaviors& fsm) override;
  bool Evaluate(AIBehaviors& fsm) override;
  bool ChangeToTransitionState(AIBehaviors& fsm) override;

 private:
  bool Compare(const Weapon* weapon) const;
  void TrySwitchWeapon();
  engine::Ref<Player> player_;
};

}  // namespace battle
