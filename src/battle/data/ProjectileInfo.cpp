/*
 * Tells the engine's type builder which fields the launch and hit records have, by pointers to
 * members. A record that extends another names it as its base and lists just its own fields. A
 * field added to one of the structs stays undescribed until it is listed here.
 */
#include "battle/data/ProjectileInfo.h"

#include "core/FixedPointFields.h"
#include "engine/SceneObject.h"

namespace battle {

void ProjectileInfo::Describe(engine::TypeBuilder<ProjectileInfo>& type) {
  using Self = ProjectileInfo;
  type.Fields<&Self::projectile, &Self::startFrame, &Self::loop, &Self::maxLoopTimes,
              &Self::loopIntervalFrame, &Self::offset, &Self::rotation, &Self::placeOnGround>();
}

void BatchProjectileInfo::Describe(engine::TypeBuilder<BatchProjectileInfo>& type) {
  using Self = BatchProjectileInfo;
  type.Fields<&Self::projectile, &Self::startFrame, &Self::count, &Self::baseRotation, &Self::distanceMin,
              &Self::distanceMax, &Self::heightOffset, &Self::baseDirectionMode, &Self::directionMode,
              &Self::facingMode, &Self::deltaAngle, &Self::placeOnGround>();
}

void BatchProjectileInfoByTime::Describe(engine::TypeBuilder<BatchProjectileInfoByTime>& type) {
  // Brings in the whole fan description, `startFrame` included, next to the `startTime` in
  // seconds.
  type.Base<BatchProjectileInfo>();
  type.Fields<&BatchProjectileInfoByTime::startTime>();
}

void PlacePointInfo::Describe(engine::TypeBuilder<PlacePointInfo>& type) {
  type.Fields<&PlacePointInfo::selectionType, &PlacePointInfo::pointObjectNames>();
}

void ProjectileAttackInfo::Describe(engine::TypeBuilder<ProjectileAttackInfo>& type) {
  using Self = ProjectileAttackInfo;
  // The hit settings come from AttackInfo; just the four times are added.
  type.Base<AttackInfo>();
  type.Fields<&Self::loopIntervalTime, &Self::loopEndTime, &Self::startTime, &Self::endTime>();
}

}  // namespace battle
