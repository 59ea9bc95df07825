// What makes a player a bot: the hook that keeps it from ever standing idle, the two attacks on which it
// decides, and what it is after.
#pragma once

#include "battle/combat/triggers/SkillTrigger.h"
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
  engine::Ref<CloakGrass> lastEnterGrass;  // that it left last
  engine::LifeRef<FightableCharacter> curFriendTarget;

  Player* owner() const { return owner_.Get(); }
  // A target is nobody else's.
  Pickup* CurFoodTarget() const { return curFoodTarget.Get(); }
  void CurFoodTarget(Pickup* food) { Claim(curFoodTarget, food); }
  Pickup* CurWeaponTarget() const { return curWeaponTarget.Get(); }
  void CurWeaponTarget(Pickup* weapon) { Claim(curWeaponTarget, weapon); }
  // What it went for and did not get, as behind a wall. It doesn't try again.
  void GiveUp(Pickup& pickup) { givenUp_.emplace_back(&pickup); }
  bool HasGivenUp(const Pickup& pickup) const {
    return std::ranges::any_of(givenUp_, [&](const auto& one) { return one == &pickup; });
  }

  void RobotIdleState() { Enter("RobotIdle"); }
  // The normal attack without a record.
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
  bool isStuck_ = false;  // in the plain idle state, as a stun outlasted a lock
};

}  // namespace battle
