#include "battle/combat/CollisionAttackController.h"

#include "battle/data/GameLayer.h"
#include "battle/fighters/FactionManager.h"

namespace battle {
namespace {

using CollisionMask = CollisionAttackController::CollisionMask;

constexpr std::string_view kNames[] = {"Player", "Monster", "GPE",  "GPEBreakable", "Ground",  "Scene",
                                       "Pet",    "Puppet",  "Wall", "AttackBox",    "SceneOBJ"};

}  // namespace

void CollisionAttackController::Describe(engine::TypeBuilder<CollisionAttackController>& type) {
  type.Base<CharacterAttackController>();
}

CollisionMask CollisionAttackController::FromLayer(int32_t layer) {
  std::string_view name = engine::Layers::GetName(layer);
  if (name == GameLayer::Name::SelfPlayer) name = GameLayer::Name::Player;
  const auto found = std::ranges::find(kNames, name);
  return found == std::end(kNames) ? CollisionMask::None
                                   : static_cast<CollisionMask>(1 << (found - std::begin(kNames)));
}

void CollisionAttackController::OnAttackBoxTriggered(CharacterAttackBox& box, VTColliderProxy& other) {
  CharacterAttackController::OnAttackBoxTriggered(box, other);
  const auto* const touched = other.GetSceneObject().GetComponentInParent<FightableCharacter>(true);
  if (touched && (touched->ContainsStatus(CharacterStatusMask::IgnoreAttackDetection) || !owner() ||
                  !FactionManager::IsAgainstFaction(*owner(), *touched))) {
    return;
  }
  collisionMask |= FromLayer(other.Layer());
}

}  // namespace battle
