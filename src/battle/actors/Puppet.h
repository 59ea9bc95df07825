// A fighter that another one summoned. It fights on its owner's side and with a part of its strength.
#pragma once

#include "battle/data/PuppetData.h"
#include "battle/fighters/FightableCharacter.h"

namespace battle {

class Puppet final : public FightableCharacter {
 public:
  static void Describe(engine::TypeBuilder<Puppet>& type) { type.Base<FightableCharacter>(); }

  int32_t puppetID = 0;
  bool dieWithOwner = false;
  // The owner's state that its hits count for; they count for none when empty.
  std::string attackDetailState;

  // Without an owner it keeps the values of its template, as when a battle loads. The puppet of a puppet
  // belongs to that one's owner.
  void Setup(const PuppetData* data, FightableCharacter* owner, bool dieWithOwner,
             std::string attackDetailState);

  FightableCharacter* owner() const { return owner_.Get(); }
  FightableCharacter* GetOwner() override { return owner_ ? owner_->GetOwner() : this; }
  bool canFallOnDead() const override { return true; }
  int32_t faction() const override { return owner_ ? owner_->faction() : FightableCharacter::faction(); }
  void faction(int32_t value) override { FightableCharacter::faction(value); }
  int32_t characterTeam() const override {
    return owner_ ? owner_->characterTeam() : FightableCharacter::characterTeam();
  }
  void characterTeam(int32_t value) override { FightableCharacter::characterTeam(value); }
  // It sees into grass what its owner sees.
  bool IsOtherInMyGrass(int32_t otherID) const override {
    return owner_ && owner_->IsOtherInMyGrass(otherID);
  }
  int32_t GetBuffLevelByStateName(const std::string& stateName) override;
  void AddSubordinate(Character* character) override;
  void SetSuperior(Character* character) override;
  void OnAttacked(FightableCharacter& attacker, const std::string& attackStateName, AttackType attackType,
                  AttackSkillType attackSkillType, int32_t damage, int32_t actualDamage,
                  ChangeStatus status) override;
  void OnAttacking(FightableCharacter& defender, const std::string& attackStateName, AttackType attackType,
                   AttackSkillType attackSkillType, int32_t damage, int32_t actualDamage,
                   ChangeStatus status) override;
  void OnDeadStateEnd() override;

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;
  void OnDespawned(engine::ObjectPool& pool) override;

 private:
  void OnOwnerDead(FightableCharacter* attacker, FightableCharacter& defender);
  void LeaveOwner();

  engine::Ref<FightableCharacter> owner_;
};

}  // namespace battle
