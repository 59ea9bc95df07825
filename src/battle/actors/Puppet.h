// A fighter summoned by another one. Fights on its owner's side with a part of the owner's strength.
#pragma once

#include "battle/fighters/FightableCharacter.h"

namespace battle {

struct PuppetData;

class Puppet final : public FightableCharacter {
 public:
  static void Describe(engine::TypeBuilder<Puppet>& type) { type.Base<FightableCharacter>(); }

  int32_t puppetID = 0;
  bool dieWithOwner = false;
  // The owner's state to which the puppet's hits are credited; empty for none.
  std::string attackDetailState;

  // Without an `owner` the template's values stay, for instance while a battle loads. If `owner` is a puppet,
  // the new puppet belongs to that puppet's owner.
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
  // A puppet counts as standing in the same stealth grass as its owner.
  bool IsOtherInMyGrass(int32_t otherID) const override {
    return owner_ && owner_->IsOtherInMyGrass(otherID);
  }
  int32_t GetBuffLevelByStateName(const std::string& stateName) override;
  void AddSubordinate(Character* character) override;
  void SetSuperior(Character* character) override;
  void OnAttacked(const LandedHit& hit) override;
  FightContext OnAttacking(const LandedHit& hit) override;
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
