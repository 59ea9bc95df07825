#include "battle/bots/RobotAI.h"

#include "battle/bots/RobotStates.h"
#include "battle/data/SkillDataManager.h"
#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/Weapon.h"
#include "battle/pickups/DropWeapon.h"
#include "engine/As.h"

namespace battle {

void RobotAI::Describe(engine::TypeBuilder<RobotAI>& type) {
  type.Base<BotBrain>().Fields<&RobotAI::normalAttackState>();
  type.Methods<&RobotAI::RobotIdleState>();
}

// ---- Start and end

void RobotAI::InitRobotSkillData() {
  owner_ = GetComponent<Player>();
  if (!owner_) return;
  owner_->robotAI(*this);
  if (owner_->fsm()) owner_->fsm()->stateChangeHandler = {this, &RobotAI::OnStateChanged};
  ReadAttackData();
  SkillDataManager::GetEquippedSkillData(0, owner_->playerData, skillAttackData, false);
  isStart_ = true;
}

void RobotAI::ReadAttackData() {
  SkillDataManager::GetAttackSkillData(static_cast<int32_t>(normalAttackState), owner_->playerData,
                                       normalAttackData, false);
}

void RobotAI::ResetSkillData() {
  if (!owner_) return;
  ReadAttackData();
  const Weapon* const weapon = owner_->weapon.Get();
  if (weapon && weapon->IsCastable() && weapon->attackSkillData) normalAttackData = *weapon->attackSkillData;
  SkillDataManager::GetEquippedSkillData(0, owner_->playerData, skillAttackData, false);
}

void RobotAI::Enter(std::string_view state) {
  if (!owner_) InitRobotSkillData();
  if (owner_ && owner_->fsm()) owner_->fsm()->ChangeActiveStateByName(state, nullptr);
}

// Whether the bot still stands in "Idle" without being locked. A lock puts it into that state, and no trigger
// leads out of it.
bool RobotAI::IsAtRest() const {
  return isStart_ && owner_ && !owner_->isDead && !owner_->locked && owner_->GetCurrentStateName() == "Idle";
}

void RobotAI::OnUnlocked() {
  if (IsAtRest()) RobotIdleState();
  isStuck_ = IsAtRest();
}

void RobotAI::OnStepped() {
  // Without its template the bot lacks the state, and each attempt would log an error.
  if (isStuck_ && owner_ && owner_->GetStateByName(kIdleState)) OnUnlocked();
  if (curFoodTarget || curWeaponTarget) EndIdleClaims();
}

// Gives up the claims on pickups that the bot isn't walking to. A trigger claims the pickup that it finds
// even if the state machine then doesn't start the walk.
void RobotAI::EndIdleClaims() {
  const auto* const walk = owner_ ? engine::As<RobotFollowState>(owner_->GetCurrentState()) : nullptr;
  if (!walk || !walk->GoesFor(CurFoodTarget())) CurFoodTarget(nullptr);
  if (!walk || !walk->GoesFor(CurWeaponTarget())) CurWeaponTarget(nullptr);
}

void RobotAI::OnBrainDespawned() {
  CurFoodTarget(nullptr);
  CurWeaponTarget(nullptr);
  lastEnterGrass = nullptr;
}

// ---- States

std::optional<BaseState*> RobotAI::OnStateChanged(BaseState* state, BaseState& newState) {
  if (owner_ && owner_->IsHeldIdle() && !owner_->isDead) {
    const auto isAllowed = [&](const BaseState& one) {
      return !one.IsNamedIdle() && !owner_->IsHeldFrom(one);
    };
    if (isAllowed(newState)) return std::nullopt;
    // Triggers of the bot's AI don't end a state that is allowed during locks.
    return state && isAllowed(*state) && !newState.IsNamedIdle() ? nullptr : owner_->GetStateByName("Idle");
  }
  Weapon* const weapon = owner_ ? owner_->weapon.Get() : nullptr;
  if (weapon && !weapon->HasAmmo()) weapon->Show(KindOf(&newState) != StateKind::Attack);
  if (!isStart_ || !owner_ || !newState.IsNamedIdle()) return std::nullopt;
  // On a mount the states for riding count.
  if (owner_->IsCarried()) return std::nullopt;
  // While the AI only plays in place of a person, the player keeps its own idle state.
  if (owner_->playerData.IsPerson() && !owner_->IsRobot()) return std::nullopt;
  return owner_->GetStateByName(kIdleState);
}

bool RobotAI::CheckSkillRequirement(const SkillInitiativeData* data) const {
  if (!owner_) return false;
  return owner_->curSP() >= owner_->CalcActualSPCost(data ? *data : normalAttackData) ||
         owner_->ContainsStatus(CharacterStatusMask::IgnoreSPConsumption);
}

// ---- Targets

bool RobotAI::CanGet(const Pickup& pickup) const {
  const auto* const weapon = engine::As<DropWeapon>(&pickup);
  return !HasGivenUp(pickup) && !(weapon && owner_ && weapon->IsReservedFrom(owner_->playerID()));
}

void RobotAI::Claim(engine::LifeRef<Pickup>& target, Pickup* next) {
  if (target) target->isAITarget = false;
  target = next;
  if (next) next->isAITarget = true;
}

}  // namespace battle
