#include "battle/actors/Puppet.h"

#include "battle/data/GameLayer.h"
#include "battle/data/LandedHit.h"
#include "battle/data/PuppetData.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "engine/As.h"
#include "engine/ObjectPool.h"

namespace battle {

using core::Messenger;

// ---- Creation and end

void Puppet::OnCreated() {
  FightableCharacter::OnCreated();
  isFloatingCharInfoEnabled = true;
}

void Puppet::OnStarted() {
  FightableCharacter::OnStarted();
  if (Battlefield::current->IsTestScene()) Battlefield::current->AddCharacter(*this);
}

void Puppet::OnDespawned(engine::ObjectPool& pool) {
  LeaveOwner();
  FightableCharacter::OnDespawned(pool);
  Battlefield::current->RemoveCharacter(*this);
}

void Puppet::OnDestroyed() {
  LeaveOwner();
  FightableCharacter::OnDestroyed();
  Battlefield::current->RemoveCharacter(*this);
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
    // At least 1: a puppet without HP could never die.
    maxHP(std::max(1, part(data->hpOfOwner, owner_->maxHP())));
    attack(part(data->attackOfOwner, owner_->attack()));
  }
  flinchFactor = LFloat::one;
  curHP(maxHP());
  if (owner_) {
    // Copy faction and team: both must hold even if the owner is destroyed.
    faction(owner_->faction());
    characterTeam(owner_->characterTeam());
    owner_->AddSubordinate(this);
    Listen(owner_->onDead, &Puppet::OnOwnerDead);
  }
  Battlefield::current->AddCharacter(*this);
  InitUI();
  // The puppet may arrive after its owner's death, when `onDead` no longer comes.
  if (dieWithOwner && owner_ && owner_->isDead) Kill(false);
}

// ---- Owner

void Puppet::OnOwnerDead(FightableCharacter*, FightableCharacter&) {
  if (dieWithOwner) Kill(false);
}

// Detaches the puppet, which keeps its owner's faction and team.
void Puppet::LeaveOwner() {
  if (!owner_) return;
  faction(owner_->faction());
  characterTeam(owner_->characterTeam());
  StopListening(owner_->onDead, &Puppet::OnOwnerDead);
  const auto owner = std::exchange(owner_, nullptr);
  owner->RemoveSubordinate(this);
}

// A null superior means that the owner is about to leave, perhaps into its pool.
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

// ---- Fights

void Puppet::OnAttacked(const LandedHit& hit) {
  FightableCharacter::OnAttacked(hit);
  const auto* const player = engine::As<Player>(&hit.attacker);
  if (player && player->isSelf())
    Messenger::Broadcast(MessengerEvents::ON_BATTLE_UI_MONSTER_ATTACKED, this, isDead);
}

// Also reports the hit to the owner, as if the owner had hit in its state `attackDetailState`.
FightContext Puppet::OnAttacking(const LandedHit& hit) {
  FightContext context = FightableCharacter::OnAttacking(hit);
  if (!owner_ || attackDetailState.empty()) return context;
  context.weaponType = weaponType();
  context.selfState = attackDetailState;
  lastAttackingContext = context;
  owner_->OnPuppetAttacking(context);
  return context;
}

}  // namespace battle
