// The attack controller of a projectile. Its hits count as those of the state that launched it, with the
// owner's enhancements at that moment.
#pragma once

#include "battle/combat/CollisionAttackController.h"
#include "battle/combat/projectiles/Projectile.h"
#include "battle/fighters/FightableCharacter.h"
#include "engine/LifeRef.h"
#include "lockstep/states/Expiry.h"

namespace battle {

// The charge of the attack that launched a projectile.
struct ShotCharge {
  LFloat value;           // how far the attack was charged, from 0 to 1
  int32_t powerType = 0;  // a value of StoragePowerType
  LFloat maxMultiple;
};

class ProjectileController final : public CollisionAttackController {
 public:
  // Passed from a launcher to its projectile.
  struct Launch {
    engine::LifeRef<FightableCharacter> owner;
    engine::LifeRef<FightableCharacter> target;
    // Where the target stood when the attack began, or when the projectile found a target of its own.
    LVector3 targetInitPos;
    std::string characterStateName;
    int32_t characterWeaponSlot = 0;
    // Set by attacks only, not by skills and status effects.
    ShotCharge charge{};
    LFloat aimLength{};  // how far the attack stick was pushed, from 0 to 1
  };

  static void Describe(engine::TypeBuilder<ProjectileController>& type);

  Launch launch;
  engine::Ref<Projectile> projectile;
  CharacterEnhancement attackingEnhancement;
  engine::Ref<engine::SceneObject> initObject;  // the template that the projectile is a copy of
  std::vector<engine::LifeRef<FightableCharacter>> historyTargets;
  int32_t weaponID = 0;
  engine::LifeRef<FightableCharacter> lastCharacter;  // the fighter that the projectile touched last

  void Setup(const Launch& by, const engine::SceneObject* original);
  FightableCharacter* target() const { return launch.target.Get(); }
  void ResetTarget(FightableCharacter* target) { launch.target = target; }
  void AddHistoryTarget(FightableCharacter* other);
  // Remembers `other` in place of the previous target. For projectiles whose search excludes only the last
  // target.
  void AddOnceHistoryTarget(FightableCharacter* other);

  HitOnInfo& GetHitOnInfo() override;
  HitOnInfo& GetHitOnInfoOnParried() override;
  std::string GetCurrentCharacterStateName() const override { return launch.characterStateName; }
  const CharacterEnhancement& GetAttackingEnhancement() const override { return attackingEnhancement; }

  bool AcceptsContact(const VTColliderProxy& other, ECollisionEvent type,
                      FightableCharacter* character) override;
  bool OnContact(CharacterAttackBox& box, VTColliderProxy& other, ECollisionEvent type) override;

  void OnDespawned(engine::ObjectPool& pool) override;
  void OnDestroyed() override;

 private:
  // A collider that the projectile has bounced off. Its `Exit` may never come, so `touched` tells when the
  // projectile can bounce off it again: once a tick has passed without a contact.
  struct Bounce {
    int32_t colliderID = 0;
    Expiry touched;
  };

  void LeaveOwner();
  Bounce* FindBounce(const VTColliderProxy& other);
  void Rebound(const VTColliderProxy& other);
  BaseState* GetCurrentState() const;

  std::vector<Bounce> bounces_;
};

// How a projectile's state handles contacts. ProjectileState implements it.
class ProjectileContacts {
 public:
  static void Describe(engine::TypeBuilder<ProjectileContacts>&) {}
  virtual ~ProjectileContacts() = default;
  virtual bool ExcludesHistoryTargets() const = 0;
  // Bounces off a collider of that layer; false when the projectile doesn't bounce there.
  virtual bool Rebound(CollisionAttackController::CollisionMask layer, const VTTransform& other) = 0;
};

}  // namespace battle
