// Tests the distance to a chosen target: an opponent, a friend, food, the place of birth. Bots find their
// targets by triggers derived from it.
#pragma once

#include "battle/data/EquipData.h"
#include "battle/data/FoodData.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/ports/Pickup.h"
#include "lockstep/states/BaseTrigger.h"

namespace battle {

class DistanceToTargetTrigger : public BaseTrigger {
 public:
  enum class TargetType : int32_t {
    Opponent,
    Friend,
    BornPos,
    RealPlayer,
    ProjectileOwner,
    MoveLineEndPoint,
    Food,
    Monster,
    Weapon
  };
  enum class CompareMode : int32_t {
    Equal,
    LessThan,
    GreaterThan,
    LessThanOrEqual,
    GreaterThanOrEqual,
    BetweenInclusive,
    BetweenExclusive
  };
  enum class CheckMode : int32_t { Closest, Any, All, Farthest };
  static void Describe(engine::TypeBuilder<DistanceToTargetTrigger>& type);

  TargetType targetType = TargetType::Opponent;
  CompareMode compareMode = CompareMode::Equal;
  CheckMode checkMode = CheckMode::Closest;
  LFloat distance;
  LFloat maxDistance;  // upper limit of the two Between modes
  int32_t moveLineID = 0;
  LFloat offset = LFloat::FromRaw(3000);  // added to `distance` for projectiles
  EFoodType findFoodType{};
  EWeaponType findWeaponType{};

  void Init(AIBehaviors& fsm) override;
  bool Evaluate(AIBehaviors& fsm) override;

 protected:
  bool Compare(const LVector3& position) const;
  GameplayObject* GetTarget(AIBehaviors& fsm);
  virtual void GetOpponents(FactionManager::Fighters& targets, bool onlyGetMonster);
  virtual void GetRealPlayerTargets(FactionManager::Fighters& targets);
  GameplayObject* FindCharacterTarget(AIBehaviors& fsm);
  GameplayObject* FindFoodTarget(AIBehaviors& fsm);
  GameplayObject* FindWeaponTarget(AIBehaviors& fsm);
  virtual void TrySetCharacterTarget();
  // False leaves the pickup out of the search.
  virtual bool Wants(const Pickup& /*pickup*/) const { return true; }

  engine::Ref<FightableCharacter> characer;
  engine::Ref<FightableCharacter> ower;  // the projectile's owner; null if the trigger isn't on a projectile
  engine::Ref<GameplayObject> compareTarget;
  // Valid during one evaluation; reused to avoid allocations.
  FactionManager::Fighters characterTargets;
  std::vector<Pickup*> pickupTargets;

 private:
  Pickup* FindPickup();

  engine::Ref<VTTransform> projectileOwner_;  // pose of the trigger's own object, such as a projectile
  LFloat sqrDistance_;
  LFloat sqrMaxDistance_;
};

// The nearest or farthest pickup that no bot has claimed, or null. Of two at the same distance the later one
// wins.
Pickup* FindPickup(std::span<Pickup* const> pickups, const LVector3& center, std::optional<LFloat> radius,
                   CharacterFindMode mode);

}  // namespace battle
