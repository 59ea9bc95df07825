#include "battle/actors/Puppet.h"

#include "battle/data/GameLayer.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "engine/As.h"
#include "engine/ObjectPool.h"

namespace battle {

using core::Messenger;

// ---- Life

void Puppet::OnCreated() {
  FightableCharacter::OnCreated();
  isFloatingCharInfoEnabled = true;
}

void Puppet::OnStarted() {
  FightableCharacter::OnStarted();
  if (Battlefield::Get().IsTestScene()) Battlefield::Get().AddCharacter(*this);
}

void Puppet::OnDespawned(engine::ObjectPool& pool) {
  LeaveOwner();
  FightableCharacter::OnDespawned(pool);
  Battlefield::Get().RemoveCharacter(*this);
}

void Puppet::OnDestroyed() {
  LeaveOwner();
  FightableCharacter::OnDestroyed();
  Battlefield::Get().RemoveCharacter(*this);
}

void Puppet::OnDeadStateEnd() {
  engine::ObjectPool::Release(PoolKey::PUPPET, GetSceneObject());
}

void Puppet::Setup(const PuppetData* data, FightableCharacter* owner, bool diesWithOwner,
                   std::string detailState) {
  owner_ = owner ? owner->GetOwner() : nullptr;
  dieWithOwner = diesWithOwner;
  attackDetailState = std::move(detailState);
  if (!data) return;
  puppetID = data->puppetID;
  if (owner_) {
    const auto part = [](float factor, int32_t whole) {
      return engine::TruncateTo<int32_t>(factor * static_cast<float>(whole));
    };
    level(owner_->level());
    // Without HP it could never die.
    maxHP(std::max(1, part(data->hpOfOwner, owner_->maxHP())));
    attack(part(data->attackOfOwner, owner_->attack()));
  }
  flinchFactor = LFloat::one;
  curHP(maxHP());
  if (owner_) {
    // Its own too, should the owner be destroyed.
    faction(owner_->faction());
    characterTeam(owner_->characterTeam());
    owner_->AddSubordinate(this);
    Listen(owner_->onDead, &Puppet::OnOwnerDead);
  }
  Battlefield::Get().AddCharacter(*this);
  InitUI();
  // The answer to a summons may come too late to hear of the death.
  if (dieWithOwner && owner_ && owner_->isDead) Kill(false);
}

// ---- Its owner

void Puppet::OnOwnerDead(FightableCharacter*, FightableCharacter&) {
  if (dieWithOwner) Kill(false);
}

// It goes on for the same side.
void Puppet::LeaveOwner() {
  if (!owner_) return;
  faction(owner_->faction());
  characterTeam(owner_->characterTeam());
  StopListening(owner_->onDead, &Puppet::OnOwnerDead);
  const auto owner = std::exchange(owner_, nullptr);
  owner->RemoveSubordinate(this);
}

// The owner lets go of those who follow it before it becomes somebody else.
void Puppet::SetSuperior(Character* character) {
  FightableCharacter::SetSuperior(character);
  if (!character) LeaveOwner();
}

void Puppet::AddSubordinate(Character* character) {
  if (owner_) {
    owner_->AddSubordinate(character);
  } else {
    FightableCharacter::AddSubordinate(character);
  }
}

int32_t Puppet::GetBuffLevelByStateName(const std::string& stateName) {
  return owner_ && !attackDetailState.empty() ? owner_->GetBuffLevelByStateName(attackDetailState)
                                              : FightableCharacter::GetBuffLevelByStateName(stateName);
}

// ---- Its fights

void Puppet::OnAttacked(FightableCharacter& attacker, const std::string& attackStateName,
                        AttackType attackType, AttackSkillType attackSkillType, int32_t damage,
                        int32_t actualDamage, ChangeStatus status) {
  FightableCharacter::OnAttacked(attacker, attackStateName, attackType, attackSkillType, damage, actualDamage,
                                 status);
  const auto* const player = engine::As<Player>(&attacker);
  if (player && player->isSelf())
    Messenger::Broadcast(MessengerEvents::ON_BATTLE_UI_MONSTER_ATTACKED, this, isDead);
}

// What reacts to the owner's hits in that state reacts to these too.
void Puppet::OnAttacking(FightableCharacter& defender, const std::string& attackStateName,
                         AttackType attackType, AttackSkillType attackSkillType, int32_t damage,
                         int32_t actualDamage, ChangeStatus status) {
  FightableCharacter::OnAttacking(defender, attackStateName, attackType, attackSkillType, damage,
                                  actualDamage, status);
  if (!owner_ || attackDetailState.empty()) return;
  lastAttackingContext = {&defender,
                          status,
                          weaponType(),
                          attackType,
                          attackSkillType,
                          attackDetailState,
                          defender.GetCurrentStateName(),
                          damage,
                          actualDamage,
                          attack()};
  owner_->OnPuppetAttacking(lastAttackingContext);
}

}  // namespace battle
