/*
 * Collects in a bit mask the kinds of layer that an attack's boxes have met. A contact goes to the
 * base controller first; then its layer becomes a flag, which is set only if the touched thing
 * passes the checks below. Flags add up until Reset clears them.
 */
#include "battle/combat/CollisionAttackController.h"

#include "battle/combat/CharacterAttackBox.h"
#include "battle/data/GameLayer.h"
#include "battle/fighters/FactionManager.h"

namespace battle {

void CollisionAttackController::Describe(engine::TypeBuilder<CollisionAttackController>& type) {
  type.Base<CharacterAttackController>();
}

CollisionAttackController::CollisionMask CollisionAttackController::FromLayer(int32_t layer) {
  std::string_view name = engine::Layers::GetName(layer);
  if (name == GameLayer::Name::SelfPlayer) name = GameLayer::Name::Player;
  // A layer name without a flag gives None, and the contact is then not recorded.
  return engine::ValueOf<CollisionMask>(name).value_or(CollisionMask::None);
}

void CollisionAttackController::OnAttackBoxTriggered(CharacterAttackBox& box, VTColliderProxy& other) {
  CharacterAttackController::OnAttackBoxTriggered(box, other);
  const CollisionMask layer = FromLayer(other.Layer());
  // Most contacts are those of the last tick again, so look for the fighter only if it matters.
  if (layer == CollisionMask::None || HasAny(collisionMask, layer)) return;
  const auto* const otherBox = other.GetComponent<CharacterAttackBox>();
  if (otherBox && !IsOpponents(*otherBox)) return;
  const auto* const touched = other.GetSceneObject().GetComponentInParent<FightableCharacter>(true);
  if (touched && touched->ContainsStatus(CharacterStatusMask::IgnoreAttackDetection)) return;
  // For a box the test above has already judged its controller's owner. Something with neither box
  // nor fighter, such as a wall, passes and is recorded.
  if (touched && !otherBox && !IsOpponent(*touched)) return;
  collisionMask |= layer;
}

bool CollisionAttackController::IsOpponent(const FightableCharacter& fighter) const {
  return owner() && FactionManager::IsAgainstFaction(*owner(), fighter);
}

bool CollisionAttackController::IsOpponents(const CharacterAttackBox& box) const {
  const FightableCharacter* const attacker = box.controller() ? box.controller()->owner() : nullptr;
  return attacker && IsOpponent(*attacker);
}

}  // namespace battle
