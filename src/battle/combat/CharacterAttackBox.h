// A volume that hits each opponent it touches once while it is open. Contacts only queue hits; one is
// resolved in each tick, and the rest when the box closes.
#pragma once

#include "battle/combat/CharacterAttackController.h"
#include "collision/AttackBoxOwner.h"
#include "engine/LifeRef.h"

namespace battle {

struct DamageResult;
struct Hit;

class CharacterAttackBox final : public engine::Component, public Lockstep::Collision::AttackBoxOwner {
 public:
  static void Describe(engine::TypeBuilder<CharacterAttackBox>& type);

  void Setup(CharacterAttackController& controller, AttackInfo& info);
  void DoUpdate(LFloat deltaTime);
  void OnRelese();
  // Discards the queued hits.
  void DropHits() { attackRequests_.clear(); }

  CharacterAttackController* controller() const { return attackController_.Get(); }
  AttackInfo* info() const { return attackInfo_; }
  // Whether a player opened the box, not a projectile.
  bool isMeleeWeapon() const { return isMeleeWeapon_; }

  std::optional<State> GetOwnerState() const override;
  void OnCreated() override;

 private:
  struct AttackRequest {
    engine::LifeRef<FightableCharacter> attacker;
    engine::LifeRef<FightableCharacter> defender;
    engine::Ref<CharacterAttackController> controller;
    bool IsValid() const;
  };

  void FuncOnTriggerEvent(VTColliderProxy& other, ECollisionEvent type);
  bool IsForAnother(const FightableCharacter* character) const;
  bool IsInLimitAngle(const VTTransform& defender) const;
  void DoAttack(const AttackRequest& request);
  Hit MakeHit(const AttackRequest& request) const;
  void PlaceOnGround();
  void Shake(const std::optional<DamageResult>& result, const FightableCharacter& defender) const;

  AttackInfo* attackInfo_ = nullptr;  // owned by the state that opened the box; null when closed
  engine::Ref<CharacterAttackController> attackController_;
  engine::Ref<VTColliderProxy> colliderProxy_;
  LFloat cosLimitAngle_ = LFloat::one;  // cosine of `AttackInfo::limitAngle`; 1 for no limit
  bool shakable_ = false;
  bool canPauseFrame_ = false;
  bool isMeleeWeapon_ = false;
  std::vector<int32_t> collidedObjectIDs_;
  std::vector<AttackRequest> attackRequests_;
};

}  // namespace battle
