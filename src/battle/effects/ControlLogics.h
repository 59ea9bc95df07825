// Parts of status effects that control the fighter with the effect while it runs: stun, hide or protect the
// fighter, or choose its opponent.
#pragma once

#include "battle/effects/BaseSubLogic.h"

namespace battle {

// Puts the fighter with the status effect into a state that it can't leave by itself.
class StunLogic final : public CharacterBaseLogic {
 public:
  static void Describe(engine::TypeBuilder<StunLogic>& type);
  std::string stunState;
  std::vector<AIBehaviors::TransitionRule> transitionRules;  // the only changes of state while stunned
  void OnStart() override;
  void OnFinish() override;
};

// Stops the fighter with the status effect where it is.
class FreezeLogic final : public CharacterBaseLogic {
 public:
  static void Describe(engine::TypeBuilder<FreezeLogic>& type);
  std::string nextState;  // state entered afterwards; empty for none
  std::vector<AIBehaviors::TransitionRule> transitionRules;
  void OnStart() override;
  void OnFinish() override;
};

// Hides players; other characters stay visible.
class InvisibilityLogic final : public CharacterBaseLogic {
 public:
  static void Describe(engine::TypeBuilder<InvisibilityLogic>& type);
  void OnStart() override;
  void OnFinish() override;
};

// Makes the fighter with this status effect immune to certain others, given by name.
class ImmnueBuffsLogic final : public CharacterBaseLogic {
 public:
  static void Describe(engine::TypeBuilder<ImmnueBuffsLogic>& type);
  std::vector<std::string> immnueBuffs;
  void OnStart() override;
  void OnFinish() override;

 private:
  // The names in use: those of the data table, else `immnueBuffs`.
  std::optional<std::vector<std::string>> names_;
};

// Makes the fighter with the status effect invincible in the ways that `invincibleStatus` contains.
class OverrideInvincibleLogic final : public CharacterBaseLogic {
 public:
  static void Describe(engine::TypeBuilder<OverrideInvincibleLogic>& type);
  InvincibleStatusMask invincibleStatus = InvincibleStatusMask::None;
  void OnStart() override { character->OverrideInvincibleStatus(invincibleStatus); }
  void OnFinish() override;
  bool OnUpdate() override;
};

// Makes the fighter with the status effect attack whoever gave it the effect.
class LockMakerAsOpponentLogic final : public CharacterBaseLogic {
 public:
  static void Describe(engine::TypeBuilder<LockMakerAsOpponentLogic>& type);
  void OnStart() override { character->lockedOpponent(maker.Get()); }
  void OnFinish() override;
};

// Sets a status of the fighter with this effect, such as one that stops it from moving.
class CharacterStatusLogic final : public CharacterBaseLogic {
 public:
  static void Describe(engine::TypeBuilder<CharacterStatusLogic>& type);
  CharacterStatusMask statusMask = CharacterStatusMask::None;
  void OnStart() override { character->AddStatus(statusMask); }
  void OnFinish() override;
};

}  // namespace battle
