/*
 * Passes when the distance to a chosen target compares with the configured limits as `compareMode`
 * asks. `Init` looks up who is measuring, a character or else the owner of a projectile, and
 * stores the limits as squares. Each `Evaluate` has `GetTarget` collect candidates into the shared
 * lists and reduce them to one object by `checkMode`, and then tests that object with `Compare`. A
 * character whose test passes also gets the target as its locked opponent. Derived triggers can
 * change the candidates, the wanted pickups and the locking through the virtual methods.
 */
#include "battle/combat/triggers/DistanceToTargetTrigger.h"

#include "battle/combat/CharacterAttackController.h"
#include "battle/combat/triggers/CompareMode.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/FixedPointFields.h"
#include "engine/As.h"

namespace battle {

void DistanceToTargetTrigger::Describe(engine::TypeBuilder<DistanceToTargetTrigger>& type) {
  using Self = DistanceToTargetTrigger;
  type.Base<BaseTrigger>()
      .Fields<&Self::targetType, &Self::compareMode, &Self::checkMode, &Self::distance, &Self::maxDistance,
              &Self::offset, &Self::findFoodType, &Self::findWeaponType>()
      .InertFields<&Self::moveLineID>();
}

void DistanceToTargetTrigger::Init(AIBehaviors& fsm) {
  BaseTrigger::Init(fsm);
  projectileOwner_ = fsm.GetComponent<VTTransform>();
  // A character set beforehand is kept. The projectile branch below is tried only when there is
  // none.
  if (!characer) characer = fsm.GetComponent<FightableCharacter>();
  LFloat near = distance;
  LFloat far = maxDistance;
  if (characer) {
    // The limits count from the edge of the body: with `distance` 2 and a radius of 0.5, near is
    // 2.5 and its stored square 6.25.
    near += characer->bodyLRadius;
    far += characer->bodyLRadius;
  } else {
    const auto* const controller = fsm.GetComponent<CharacterAttackController>();
    ower = controller ? controller->owner() : nullptr;
    // Without an owner the squares stay unset, which does no harm because `Evaluate` returns false
    // before it compares.
    if (!ower) return;
    near += ower->bodyLRadius + offset;
    far += ower->bodyLRadius;
  }
  // Squares are kept so that `Compare` needs no square root. This keeps the order only for limits
  // that aren't negative.
  sqrDistance_ = near * near;
  sqrMaxDistance_ = far * far;
}

bool DistanceToTargetTrigger::Compare(const LVector3& position) const {
  // With an owner, the distance counts from the projectile itself and not from its owner.
  const LVector3 own = ower && projectileOwner_ ? projectileOwner_->localPosition()
                       : characer               ? characer->transform3D()->position()
                                                : LVector3();
  const LFloat away = (own - position).sqrMagnitude();
  return Matches(compareMode, away, sqrDistance_, sqrMaxDistance_);
}

bool DistanceToTargetTrigger::Evaluate(AIBehaviors& fsm) {
  if (!characer && !ower) return false;
  // The place of birth is a bare position, so this case leaves `compareTarget` as it was and locks
  // no opponent.
  if (targetType == TargetType::BornPos) return characer && Compare(characer->InitialPosition());
  compareTarget = GetTarget(fsm);
  // `GetTarget` may return the nearest or farthest candidate without a look at the limits, so the
  // result is always compared here.
  if (!compareTarget || !Compare(compareTarget->transform3D()->position())) return false;
  if (characer) TrySetCharacterTarget();
  return true;
}

void DistanceToTargetTrigger::TrySetCharacterTarget() {
  // A pickup or another object that isn't a fighter leaves the locked opponent unchanged.
  if (auto* const fighter = engine::As<FightableCharacter>(compareTarget.Get()))
    characer->lockedOpponent(fighter);
}

// ---- The target

GameplayObject* DistanceToTargetTrigger::GetTarget(AIBehaviors& fsm) {
  characterTargets.clear();
  // Must come before the check of `characer`, which is null on a projectile.
  if (targetType == TargetType::ProjectileOwner) return ower.Get();
  if (!characer) return nullptr;
  switch (targetType) {
    case TargetType::Opponent:
      GetOpponents(characterTargets, false);
      return FindCharacterTarget(fsm);
    case TargetType::Monster:
      GetOpponents(characterTargets, true);
      return FindCharacterTarget(fsm);
    case TargetType::Friend:
      FactionManager::Instance->GetLFriends(characer.Get(), characterTargets, false);
      return FindCharacterTarget(fsm);
    case TargetType::RealPlayer:
      GetRealPlayerTargets(characterTargets);
      return FindCharacterTarget(fsm);
    case TargetType::Food:
      return FindFoodTarget(fsm);
    case TargetType::Weapon:
      return FindWeaponTarget(fsm);
    default:
      return nullptr;
  }
}

void DistanceToTargetTrigger::GetOpponents(FactionManager::Fighters& targets, bool onlyGetMonster) {
  // A derived trigger can override this to supply other candidates; the search by `checkMode` then
  // runs on its list.
  FactionManager::Instance->GetLOpponents(characer.Get(), targets, false, {}, onlyGetMonster);
}

void DistanceToTargetTrigger::GetRealPlayerTargets(FactionManager::Fighters& targets) {
  for (const auto& player : Battlefield::current->GetRealPlayers()) {
    // The comparison of network IDs keeps the character from finding itself at distance zero.
    if (player && player->IsValid() && player->networkID() != characer->networkID()) {
      targets.push_back(player.Get());
    }
  }
}

GameplayObject* DistanceToTargetTrigger::FindCharacterTarget(AIBehaviors&) {
  if (checkMode == CheckMode::Closest || checkMode == CheckMode::Farthest) {
    const auto mode =
        checkMode == CheckMode::Closest ? CharacterFindMode::Closest : CharacterFindMode::Farthest;
    // The limits play no part in this choice. With fighters at 3 and 7 and `GreaterThan` 5,
    // Closest picks the one at 3, and `Evaluate` then fails although the other would pass.
    return UtilEx::FindCharacter(characterTargets, characer->transform3D()->position(), std::nullopt, mode);
  }
  FightableCharacter* found = nullptr;
  for (FightableCharacter* const target : characterTargets) {
    if (Compare(target->transform3D()->position())) {
      // The loop goes on after a match, so with Any the last match wins. With All one miss ends
      // the search, and an empty list gives null.
      found = target;
    } else if (checkMode == CheckMode::All) {
      return nullptr;
    }
  }
  return found;
}

// Finds food of the type `findFoodType`, or of any type with `CheckMode::Closest`.
GameplayObject* DistanceToTargetTrigger::FindFoodTarget(AIBehaviors&) {
  pickupTargets.clear();
  Battlefield::current->GetFoods(checkMode == CheckMode::Closest ? 0 : static_cast<int32_t>(findFoodType),
                                 pickupTargets);
  return FindPickup();
}

GameplayObject* DistanceToTargetTrigger::FindWeaponTarget(AIBehaviors&) {
  pickupTargets.clear();
  // Closest asks for type 0 in place of `findWeaponType`; the other modes, Farthest included, keep
  // to the configured type.
  Battlefield::current->GetWeapons(checkMode == CheckMode::Closest ? 0 : static_cast<int32_t>(findWeaponType),
                                   pickupTargets);
  return FindPickup();
}

Pickup* DistanceToTargetTrigger::FindPickup() {
  // Unwanted pickups go first, so they can neither be chosen nor make All fail.
  std::erase_if(pickupTargets, [this](const Pickup* pickup) { return !Wants(*pickup); });
  if (checkMode == CheckMode::Closest || checkMode == CheckMode::Farthest) {
    const auto mode =
        checkMode == CheckMode::Closest ? CharacterFindMode::Closest : CharacterFindMode::Farthest;
    return battle::FindPickup(pickupTargets, characer->transform3D()->position(), {}, mode);
  }
  Pickup* found = nullptr;
  for (Pickup* const pickup : pickupTargets) {
    // Claimed or invalid pickups are passed over, so they don't break All either.
    if (pickup->isAITarget || !pickup->IsValid()) continue;
    const bool passes = Compare(pickup->transform3D()->position());
    // Unlike the search for fighters, Any returns the first match here.
    if (checkMode == CheckMode::Any && passes) return pickup;
    if (checkMode == CheckMode::All && !passes) return nullptr;
    if (checkMode == CheckMode::All) found = pickup;
  }
  return found;
}

Pickup* FindPickup(std::span<Pickup* const> pickups, const LVector3& center, std::optional<LFloat> radius,
                   CharacterFindMode mode) {
  Pickup* found = nullptr;
  LFloat best;
  for (Pickup* const pickup : pickups) {
    if (pickup->isAITarget || !pickup->IsValid()) continue;
    const LFloat distance = (center - pickup->transform3D()->position()).magnitude();
    if (radius && distance > *radius) continue;
    // `best` has a meaning only once something is found, hence the test of `found` first. For
    // Closest with distances 4, 3 and 5, the 4 is taken unseen, 3 replaces it and 5 is skipped.
    if (found && (mode == CharacterFindMode::Farthest ? distance < best : distance > best)) continue;
    found = pickup;
    best = distance;
  }
  return found;
}

}  // namespace battle
