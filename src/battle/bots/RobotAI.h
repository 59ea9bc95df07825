// Makes a player a bot: replaces its idle state by the bots' own, and holds the data of its two attacks and
// its present targets.
#pragma once

#include "battle/combat/triggers/SkillTrigger.h"
#include "battle/data/SkillInitiativeData.h"
#include "battle/fighters/CloakGrass.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Pickup.h"
#include "engine/LifeRef.h"

namespace battle {

class RobotAI final : public BotBrain {
 public:
  static void Describe(engine::TypeBuilder<RobotAI>& type);

  SkillTrigger::AttackStateID normalAttackState = SkillTrigger::AttackStateID::Attack01;
  SkillInitiativeData normalAttackData;
  SkillInitiativeData skillAttackData;
  engine::Ref<CloakGrass> lastEnterGrass;  // the grass that the bot left last
  engine::LifeRef<FightableCharacter> curFriendTarget;

  Player* owner() const { return owner_.Get(); }
  // Setting a target claims the pickup, so that no other bot goes for it.
  Pickup* CurFoodTarget() const { return curFoodTarget.Get(); }
  void CurFoodTarget(Pickup* food) { Claim(curFoodTarget, food); }
  Pickup* CurWeaponTarget() const { return curWeaponTarget.Get(); }
  void CurWeaponTarget(Pickup* weapon) { Claim(curWeaponTarget, weapon); }
  // Marks a pickup that the bot couldn't reach, such as behind a wall. It isn't chosen again.
  void GiveUp(Pickup& pickup) { givenUp_.emplace_back(&pickup); }
  bool HasGivenUp(const Pickup& pickup) const {
    return std::ranges::any_of(givenUp_, [&](const auto& one) { return one == &pickup; });
  }
  // False for a pickup that the bot has given up, and for a weapon while it is reserved for another player.
  bool CanGet(const Pickup& pickup) const;

  void RobotIdleState() { Enter(kIdleState); }
  // Whether the player has enough SP (spent on skills) for the attack `data`; null means the normal attack.
  bool CheckSkillRequirement(const SkillInitiativeData* data = nullptr) const;

  void InitRobotSkillData() override;
  void StartRobotAI() override { Enter("RobotBorn"); }
  void Clear() override { isStart_ = false; }
  void ResetSkillData() override;
  void OnRelive() override { Enter("RobotBorn"); }
  void OnPlayExitGrass(CloakGrass& grass) override { lastEnterGrass = &grass; }
  void OnUnlocked() override;
  void OnStepped() override;
  void OnBrainDespawned() override;

 private:
  static constexpr const char* kIdleState = "RobotIdle";
  static void Claim(engine::LifeRef<Pickup>& target, Pickup* next);
  void Enter(std::string_view state);
  bool IsAtRest() const;
  void EndIdleClaims();
  void ReadAttackData();
  std::optional<BaseState*> OnStateChanged(BaseState* previousState, BaseState& newState);

  engine::Ref<Player> owner_;
  engine::LifeRef<Pickup> curFoodTarget;
  engine::LifeRef<Pickup> curWeaponTarget;
  std::vector<engine::LifeRef<Pickup>> givenUp_;
  bool isStart_ = false;
  // True while a stun keeps the bot in "Idle" although `Player::locked` is false again. Each tick tries again
  // to enter "RobotIdle".
  bool isStuck_ = false;
};

}  // namespace battle
