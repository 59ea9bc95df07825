// A projectile in flight: it moves in one of ten ways, hits in its windows and may launch further
// projectiles. Designers' settings never change; `flight` holds the values of the current flight. Hits are
// tested where the projectile is in each tick: if its way in one tick is longer than its box and the target's
// body together, it can fly through.
#pragma once

#include "battle/combat/projectiles/ProjectileBaseState.h"
#include "battle/data/AttackScopeInfo.h"
#include "battle/data/ProjectileInfo.h"
#include "battle/fighters/Player.h"

namespace battle {

class ProjectileState : public ProjectileRecoverAmmoState, public ProjectileContacts {
 public:
  enum class MoveMode : int32_t {
    MoveForward,
    FollowTarget,
    AttachToTargetOnce,
    MoveForwardToTarget,
    FollowOwner,
    MoveForwardToTargetInitPos,
    PlaceToTargetInitPos,
    AttachToTarget,
    AttachToOwner,
    ParabolicMotion
  };
  enum class HistoryTargetsFilterMode : int32_t { None, ExcludeLastHistoryTargets, ExcludeAllHistoryTargets };
  static void Describe(engine::TypeBuilder<ProjectileState>& type);

  std::vector<ProjectileAttackInfo> attackInfos;
  bool getAttackEfficiencyFromOwner = false;
  std::vector<BatchProjectileInfoByTime> batchProjectiles;
  LFloat duration;  // seconds
  LFloat speed;     // units a second; below 0 it flies back to its owner
  LFloat acceleration;
  MoveMode moveMode = MoveMode::MoveForward;
  bool faceToMoveDir = true;
  LVector3 targetOffset;
  // If true, replaces `targetOffset` by (0, y, 0), where y is the projectile's height when it starts.
  bool autoTargetOffset = false;
  bool overrideTarget = false;  // the projectile finds its own target
  CharacterFindMode targetFindMode = CharacterFindMode::Closest;
  LFloat targetFindRadius;  // radius of the search for targets, around the owner
  LFloat endDistanceToOwner = LFloat::one;
  ParabolaInfo parabolaInfo;
  LVector3 parabolaOffest;
  HistoryTargetsFilterMode historyTargetsFilterMode = HistoryTargetsFilterMode::None;

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;
  void Dump(engine::JsonObject& json) override;
  void DumpBuffer(std::string& text) const override;

  bool ExcludesHistoryTargets() const override {
    return historyTargetsFilterMode != HistoryTargetsFilterMode::None;
  }
  bool Rebound(CollisionAttackController::CollisionMask layer, const VTTransform& other) override;

  bool IsFlight() const override { return true; }
  void CollectProjectiles(std::vector<const engine::SceneObject*>& found) const override;
  void CollectFXs(std::set<std::string>& names) const override;

 protected:
  void InitParabolicMotionParams();
  virtual void Move(AIBehaviors& fsm);
  FightableCharacter* target() const { return projController->target(); }
  bool HasTarget() const;

  // Values of the current flight.
  struct Flight {
    LFloat duration;
    LFloat speed;
    MoveMode moveMode = MoveMode::MoveForward;
    bool overrideTarget = false;
    CharacterFindMode targetFindMode = CharacterFindMode::Closest;
    LFloat targetFindRadius;
    bool faceToMoveDir = true;
    LVector3 offset;
    LVector3 initDir;
    LVector3 initOldPos;
    LFloat finalSpeed;
    std::optional<ProjectileFollow> follow;  // the player's `projectileFollowData` at the launch
    bool following = false;
    ParabolaInfo parabola;
    LVector3 parabolaDir;
    LVector3 parabolaInitPos;
    LFloat parabolaTimer;
  };
  Flight flight;
  engine::Ref<Player> player;  // the owner; null if it is no player

 private:
  void StretchByCharge();
  void PlaceAtStart();
  FightableCharacter* GetProjectileTarget();
  void UpdateFollow();
  void ParabolicMove();
  void MoveBy(const LVector3& direction, bool face);
  LVector3 DirectionTo(const LVector3& place) const;
  void DoAttack();
  void LaunchBatches(const VTTransform& from);
};

}  // namespace battle
