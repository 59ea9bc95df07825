/*
 * Applies status effects around a projectile while it flies. After the normal flight step, each
 * tick first drops listed fighters that have died or moved away, if `removeOnAway` is set, and
 * then looks for new ones in the area. `affectedCharacters_` links these steps: a fighter on it is
 * not given the effect again, and it tells whom to take the effect from. The list is emptied when
 * the state ends.
 */
#include "battle/combat/projectiles/ProjectileStatusEffectState.h"

#include "battle/fighters/FactionManager.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "math/LMathExtension.h"

namespace battle {

void ProjectileStatusEffectState::Describe(engine::TypeBuilder<ProjectileStatusEffectState>& type) {
  using Self = ProjectileStatusEffectState;
  type.Base<ProjectileState>()
      .Fields<&Self::targetType, &Self::detectShape, &Self::detectionRadius, &Self::detectionRingMin,
              &Self::detectionRingMax, &Self::detectionRect, &Self::getEffectFromOwner, &Self::effectName,
              &Self::removeOnEnd, &Self::removeOnAway, &Self::awayThreshold>();
}

void ProjectileStatusEffectState::Init(AIBehaviors& fsm, const InitParam* param) {
  // Forgets the fighters without removing effects from them.
  affectedCharacters_.clear();
  ProjectileState::Init(fsm, param);
}

void ProjectileStatusEffectState::DoAction(AIBehaviors& fsm) {
  ProjectileState::DoAction(fsm);
  if (IsStepOver()) return;
  // Runs before the search, so a fighter that left and came back within one tick's check is judged
  // by its present place only.
  if (removeOnAway) RemoveEffectFromAwayCharacters();
  FactionManager::Fighters targets;
  CollectTargets(targets);
  for (FightableCharacter* const target : targets) AddEffectToValidTarget(*target);
}

void ProjectileStatusEffectState::CollectTargets(FactionManager::Fighters& targets) const {
  if (targetType == TargetType::OwnerFriend) {
    FactionManager::Instance->GetLFriends(owner(), targets, true);
  } else if (targetType == TargetType::OwnerOpponent) {
    FactionManager::Instance->GetLOpponents(owner(), targets, false);
  } else {
    for (const auto& real : Battlefield::current->GetRealPlayers()) {
      if (real && !real->IsRobot()) targets.push_back(real.Get());
    }
  }
}

void ProjectileStatusEffectState::AddEffectToValidTarget(FightableCharacter& character) {
  // Without `removeOnAway`, fighters who leave stay on the list, so coming back brings them no
  // second effect.
  if (character.isDead || !IsWithin(character, 0) ||
      std::ranges::find(affectedCharacters_, &character) != affectedCharacters_.end()) {
    return;
  }
  // Without `getEffectFromOwner` no effect is given here. The fighter is just listed, so that
  // `effectName` can be removed from it later.
  if (getEffectFromOwner) {
    constexpr int32_t kFirst = std::numeric_limits<int32_t>::min();
    constexpr int32_t kLast = std::numeric_limits<int32_t>::max();
    const auto& launch = projController->launch;
    // If this fails, the fighter isn't listed, so the next tick tries again.
    if (!owner() || !owner()->GenerateStatusEffectByStateName(
                        launch.characterStateName, launch.characterWeaponSlot, kFirst, kLast, character)) {
      return;
    }
  }
  affectedCharacters_.push_back(&character);
}

void ProjectileStatusEffectState::RemoveEffectFromAwayCharacters() {
  decltype(affectedCharacters_) staying;
  // Takes the list out of the member first and rebuilds it from those who stay, which keeps their
  // order.
  for (const auto& character : std::exchange(affectedCharacters_, {})) {
    if (!character) continue;
    // The threshold makes the area larger for leaving than for entering. With a radius of 5 and a
    // threshold of 1, a fighter enters at 5 and leaves beyond 6, so it doesn't flicker at the
    // edge.
    if (!character->isDead && IsWithin(*character, awayThreshold)) {
      staying.push_back(character);
    } else {
      RemoveEffect(*character);
    }
  }
  affectedCharacters_ = std::move(staying);
}

void ProjectileStatusEffectState::RemoveEffect(FightableCharacter& character) {
  if (!getEffectFromOwner) return character.RemoveStatusEffect(effectName);
  const auto& launch = projController->launch;
  if (owner()) {
    owner()->RemoveStatusEffectByStateName(launch.characterStateName, launch.characterWeaponSlot,
                                           std::numeric_limits<int32_t>::max(), character);
  }
}

void ProjectileStatusEffectState::StateEnded(AIBehaviors& fsm) {
  // The list is emptied even without `removeOnEnd`; the effects then outlast the projectile.
  for (const auto& character : std::exchange(affectedCharacters_, {})) {
    if (removeOnEnd && character && !character->isDead) RemoveEffect(*character);
  }
  ProjectileState::StateEnded(fsm);
}

// Circle and Ring measure the distance in space, height included, while the rectangle ignores
// height. The margin widens a ring on both sides: 2 to 4 with 0.5 becomes 1.5 to 4.5.
bool ProjectileStatusEffectState::IsWithin(const FightableCharacter& character, float margin) const {
  const engine::Vector3 way = character.SimulatedPosition() - Pose().FloatPosition();
  if (detectShape == DetectShape::Circle) return way.Length() <= detectionRadius + margin;
  if (detectShape == DetectShape::Ring) {
    const float distance = way.Length();
    return distance >= detectionRingMin - margin && distance <= detectionRingMax + margin;
  }
  const auto turn = Lockstep::Math::LMathExtension::ToQuaternion(Pose().rotation());
  // Turns the way into the projectile's own axes, so the rectangle rotates with it. With half
  // sizes of 1 and 3, a fighter 2 units ahead is inside and one 2 units to the side is not.
  const engine::Vector3 local = turn.Inverse() * way;
  return std::abs(local.x) <= detectionRect.x + margin && std::abs(local.z) <= detectionRect.y + margin;
}

}  // namespace battle
