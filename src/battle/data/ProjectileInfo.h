// How states launch projectiles: one, or a fan of them.
#pragma once

#include "battle/data/AttackInfo.h"

namespace battle {

struct ProjectileInfo {
  static void Describe(engine::TypeBuilder<ProjectileInfo>& type);
  engine::Ref<engine::SceneObject> projectile;  // template of the projectile
  int32_t startFrame = 0;
  bool loop = false;
  int32_t maxLoopTimes = 0;
  int32_t loopIntervalFrame = 0;
  LVector3 offset;    // in the launcher's local space
  LVector3 rotation;  // degrees, added to the launcher's rotation
  bool placeOnGround = false;
};

struct BatchProjectileInfo {
  // How the first direction of the fan is chosen.
  enum class BaseDirectionMode : int32_t { ByBaseRotation, Random };
  enum class DirectionMode : int32_t { EqualAngle, Random, SymmetricalAngle };
  enum class FacingMode : int32_t { SameAsOwner, Emanative, Random };
  static void Describe(engine::TypeBuilder<BatchProjectileInfo>& type);

  engine::Ref<engine::SceneObject> projectile;  // template of the projectiles
  int32_t startFrame = 0;
  int32_t count = 0;
  LVector3 baseRotation;  // degrees
  LFloat distanceMin;     // lower limit of the random distance from the launcher
  LFloat distanceMax;
  LFloat heightOffset;
  BaseDirectionMode baseDirectionMode = BaseDirectionMode::ByBaseRotation;
  DirectionMode directionMode = DirectionMode::EqualAngle;
  FacingMode facingMode = FacingMode::SameAsOwner;
  LFloat deltaAngle;  // degrees between projectiles; 0 for equal parts of a full circle
  bool placeOnGround = false;
};

struct BatchProjectileInfoByTime : BatchProjectileInfo {
  static void Describe(engine::TypeBuilder<BatchProjectileInfoByTime>& type);
  float startTime = 0;  // seconds after the state began
};

// Chooses one of several scene objects as the place for a puppet.
struct PlacePointInfo {
  enum class SelctionType : int32_t { Closest, Randomly };
  static void Describe(engine::TypeBuilder<PlacePointInfo>& type);
  SelctionType selectionType = SelctionType::Closest;
  std::vector<std::string> pointObjectNames;
};

// A hit window of a projectile. Its times are seconds after the projectile's state began.
struct ProjectileAttackInfo : AttackInfo {
  static void Describe(engine::TypeBuilder<ProjectileAttackInfo>& type);
  float loopIntervalTime = 0;
  float loopEndTime = 0;
  float startTime = 0;
  float endTime = 0;
};

}  // namespace battle
