// A flight that gives status effects to fighters in an area around the projectile.
#pragma once

#include "battle/combat/projectiles/ProjectileState.h"
#include "engine/LifeRef.h"

namespace battle {

class ProjectileStatusEffectState final : public ProjectileState {
 public:
  // `LocalPlayer` means all players that are no bots, since each client has a different local player.
  enum class TargetType : int32_t { LocalPlayer, OwnerFriend, OwnerOpponent };
  enum class DetectShape : int32_t { Circle, Ring, Rectangle };
  static void Describe(engine::TypeBuilder<ProjectileStatusEffectState>& type);

  TargetType targetType = TargetType::LocalPlayer;
  DetectShape detectShape = DetectShape::Circle;
  float detectionRadius = 1;
  float detectionRingMin = 1;
  float detectionRingMax = 2;
  engine::Vector2 detectionRect{0.1f, 0.1f};  // half the width and half the length of the rectangle
  bool getEffectFromOwner = false;  // gives the status effects of the state that launched the projectile
  std::string effectName;           // status effect to remove from fighters; unused with `getEffectFromOwner`
  bool removeOnEnd = false;
  bool removeOnAway = false;
  float awayThreshold = 0;

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;

 private:
  void CollectTargets(std::vector<FightableCharacter*>& targets) const;
  void AddEffectToValidTarget(FightableCharacter& character);
  void RemoveEffectFromAwayCharacters();
  void RemoveEffect(FightableCharacter& character);
  // Whether the character is in the area, widened by `margin`.
  bool IsWithin(const FightableCharacter& character, float margin) const;

  std::vector<engine::LifeRef<FightableCharacter>> affectedCharacters_;  // in the order they entered the area
};

}  // namespace battle
