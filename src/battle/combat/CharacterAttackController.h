// Opens and closes the attack boxes of whatever can hit: fighters and projectiles.
#pragma once

#include "battle/data/CharacterEnhancement.h"
#include "battle/data/HitOnInfo.h"
#include "collision/VTColliderProxy.h"
#include "lockstep/objects/ObjectParts.h"

namespace battle {

class CharacterAttackBox;
class FightableCharacter;
struct AttackInfo;
using Lockstep::Collision::ECollisionEvent;
using Lockstep::Collision::VTColliderProxy;
using Lockstep::Collision::VTTransform;

class CharacterAttackController : public AttackController {
 public:
  static void Describe(engine::TypeBuilder<CharacterAttackController>& type);

  engine::Ref<engine::SceneObject> hitOnEffectProvider;
  engine::Ref<engine::SceneObject> hitOnEffectOnParriedProvider;

  // The fighter that the hits count for; null for a projectile that was not launched yet.
  FightableCharacter* owner() const;
  VTTransform* transform3D() const { return transform3D_.Get(); }

  // Open and close the box of an attack window. A window that gets no box hits nobody.
  void BeginAttack(AttackInfo& info);
  void EndAttack(AttackInfo& info);
  void ClearAttackBoxList();

  void Reset() override {}
  void DoAwake() override {}
  // Resolves at most one hit of each box.
  void DoUpdate(LFloat deltaTime) override;

  virtual HitOnInfo& GetHitOnInfo();
  virtual HitOnInfo& GetHitOnInfoOnParried();
  virtual std::string GetCurrentCharacterStateName() const;
  virtual const CharacterEnhancement& GetAttackingEnhancement() const;

  // Called when a box touches `other`, which may belong to a `character`. False ignores the contact.
  virtual bool AcceptsContact(const VTColliderProxy& /*other*/, ECollisionEvent /*type*/,
                              FightableCharacter* /*character*/) {
    return true;
  }
  virtual void OnAttackBoxTriggered(CharacterAttackBox& /*box*/, VTColliderProxy& /*other*/) {}
  // Called for a contact before its hit is queued. False queues no hit, for instance because the object is
  // gone.
  virtual bool OnContact(CharacterAttackBox& /*box*/, VTColliderProxy& /*other*/, ECollisionEvent /*type*/) {
    return true;
  }

  void OnCreated() override;
  void OnDespawned(engine::ObjectPool& pool) override;
  void OnDestroyed() override;

 protected:
  void SetOwner(FightableCharacter* fighter);
  HitOnInfo& OwnHitOnInfo() { return hitOnInfo_; }
  HitOnInfo& OwnHitOnInfoOnParried() { return hitOnInfoOnParried_; }

 private:
  engine::SceneObject* SetupAttackBox(AttackInfo& info);
  void ReleaseAttackBox(engine::SceneObject& box);

  engine::Ref<FightableCharacter> owner_;
  engine::Ref<VTTransform> transform3D_;
  HitOnInfo hitOnInfo_;
  HitOnInfo hitOnInfoOnParried_;
  std::vector<engine::Ref<CharacterAttackBox>> attackBoxCom_;  // boxes in the order in which they opened
  std::vector<engine::Ref<CharacterAttackBox>> stepped_;  // copy for `DoUpdate`; reused to avoid allocations
};

}  // namespace battle
