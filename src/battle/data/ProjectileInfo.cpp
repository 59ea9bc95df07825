#include "battle/data/ProjectileInfo.h"

#include "core/FixedPointFields.h"
#include "engine/SceneObject.h"

namespace battle {

void ProjectileInfo::Describe(engine::TypeBuilder<ProjectileInfo>& type) {
  type.Name("ProjectileInfo");
  type.Field("projectile", &ProjectileInfo::projectile).Field("startFrame", &ProjectileInfo::startFrame);
  type.Field("loop", &ProjectileInfo::loop).Field("maxLoopTimes", &ProjectileInfo::maxLoopTimes);
  type.Field("loopIntervalFrame", &ProjectileInfo::loopIntervalFrame);
  type.Field("offset", &ProjectileInfo::offset).Field("rotation", &ProjectileInfo::rotation);
  type.Field("placeOnGround", &ProjectileInfo::placeOnGround);
}

void DescribeType(engine::TypeBuilder<BatchProjectileInfo::BaseDirectionMode>& type) {
  using E = BatchProjectileInfo::BaseDirectionMode;
  type.Name("BatchProjectileInfo.BaseDirectionMode");
  type.Enumerator("ByBaseRotation", E::ByBaseRotation).Enumerator("Random", E::Random);
}

void DescribeType(engine::TypeBuilder<BatchProjectileInfo::DirectionMode>& type) {
  using E = BatchProjectileInfo::DirectionMode;
  type.Name("BatchProjectileInfo.DirectionMode");
  type.Enumerator("EqualAngle", E::EqualAngle).Enumerator("Random", E::Random);
  type.Enumerator("SymmetricalAngle", E::SymmetricalAngle);
}

void DescribeType(engine::TypeBuilder<BatchProjectileInfo::FacingMode>& type) {
  using E = BatchProjectileInfo::FacingMode;
  type.Name("BatchProjectileInfo.FacingMode");
  type.Enumerator("SameAsOwner", E::SameAsOwner).Enumerator("Emanative", E::Emanative);
  type.Enumerator("Random", E::Random);
}

void BatchProjectileInfo::Describe(engine::TypeBuilder<BatchProjectileInfo>& type) {
  type.Name("BatchProjectileInfo");
  type.Field("projectile", &BatchProjectileInfo::projectile);
  type.Field("startFrame", &BatchProjectileInfo::startFrame).Field("count", &BatchProjectileInfo::count);
  type.Field("baseRotation", &BatchProjectileInfo::baseRotation);
  type.Field("distanceMin", &BatchProjectileInfo::distanceMin);
  type.Field("distanceMax", &BatchProjectileInfo::distanceMax);
  type.Field("heightOffset", &BatchProjectileInfo::heightOffset);
  type.Field("baseDirectionMode", &BatchProjectileInfo::baseDirectionMode);
  type.Field("directionMode", &BatchProjectileInfo::directionMode);
  type.Field("facingMode", &BatchProjectileInfo::facingMode);
  type.Field("deltaAngle", &BatchProjectileInfo::deltaAngle);
  type.Field("placeOnGround", &BatchProjectileInfo::placeOnGround);
}

void BatchProjectileInfoByTime::Describe(engine::TypeBuilder<BatchProjectileInfoByTime>& type) {
  type.Name("BatchProjectileInfoByTime").Base<BatchProjectileInfo>();
  type.Field("startTime", &BatchProjectileInfoByTime::startTime);
}

void DescribeType(engine::TypeBuilder<PlacePointInfo::SelctionType>& type) {
  using E = PlacePointInfo::SelctionType;
  type.Name("PlacePointInfo.SelctionType");
  type.Enumerator("Closest", E::Closest).Enumerator("Randomly", E::Randomly);
}

void PlacePointInfo::Describe(engine::TypeBuilder<PlacePointInfo>& type) {
  type.Name("PlacePointInfo");
  type.Field("selectionType", &PlacePointInfo::selectionType);
  type.Field("pointObjectNames", &PlacePointInfo::pointObjectNames);
}

void ProjectileAttackInfo::Describe(engine::TypeBuilder<ProjectileAttackInfo>& type) {
  type.Name("ProjectileAttackInfo").Base<AttackInfo>();
  type.Field("loopIntervalTime", &ProjectileAttackInfo::loopIntervalTime);
  type.Field("loopEndTime", &ProjectileAttackInfo::loopEndTime);
  type.Field("startTime", &ProjectileAttackInfo::startTime).Field("endTime", &ProjectileAttackInfo::endTime);
}

}  // namespace battle
