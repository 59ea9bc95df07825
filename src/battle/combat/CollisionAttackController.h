// An attack controller that records on which layers its boxes have touched something, for
// CollisionControllerTrigger.
#pragma once

#include "battle/combat/CharacterAttackController.h"

namespace battle {

class CollisionAttackController : public CharacterAttackController {
 public:
  // Each flag stands for the collider layer of the same name.
  enum class CollisionMask : int32_t {
    None = 0,
    Player = 1,
    Monster = 2,
    GPE = 4,
    GPEBreakable = 8,
    Ground = 16,
    Scene = 32,
    Pet = 64,
    Puppet = 128,
    Wall = 256,
    AttackBox = 512,
    SceneOBJ = 1024
  };
  static void Describe(engine::TypeBuilder<CollisionAttackController>& type);
  // The device's own player is on a separate layer, which counts as `Player` here.
  static CollisionMask FromLayer(int32_t layer);

  CollisionMask collisionMask = CollisionMask::None;

  void Reset() override { collisionMask = CollisionMask::None; }
  void OnAttackBoxTriggered(CharacterAttackBox& box, VTColliderProxy& other) override;

 protected:
  // Whether an opponent of this controller's owner has opened `box`.
  bool IsOpponents(const CharacterAttackBox& box) const;

 private:
  bool IsOpponent(const FightableCharacter& fighter) const;
};
constexpr bool IsFlags(CollisionAttackController::CollisionMask) {
  return true;
}

}  // namespace battle
