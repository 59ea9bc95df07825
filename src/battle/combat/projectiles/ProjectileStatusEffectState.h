// A flight that keeps a status effect on those inside an area around it.
#pragma once

#include "battle/combat/projectiles/ProjectileState.h"
#include "engine/LifeRef.h"

namespace battle {

class ProjectileStatusEffectState final : public ProjectileState {
 public:
  // LocalPlayer means every player that a person plays: each client has another local one.
  enum class TargetType : int32_t { LocalPlayer, OwnerFriend, OwnerOpponent };
  enum class DetectShape : int32_t { Circle, Ring, Rectangle };
  static void Describe(engine::TypeBuilder<ProjectileStatusEffectState>& type);

  TargetType targetType = TargetType::LocalPlayer;
  DetectShape detectShape = DetectShape::Circle;
  float detectionRadius = 1;
  float detectionRingMin = 1;
  float detectionRingMax = 2;
  engine::Vector2 detectionRect{0.1f, 0.1f};  // half sizes
  bool getEffectFromOwner = false;            // those that the launching state is configured to give
  std::string effectName;                     // taken away otherwise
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
  // Whether it stands within the area widened by so much.
  bool IsWithin(const FightableCharacter& character, float margin) const;

  std::vector<engine::LifeRef<FightableCharacter>> affectedCharacters_;  // in the order they came
};

}  // namespace battle
