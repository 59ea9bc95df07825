#include "battle/data/ProjectileInfo.h"

#include "core/FixedPointFields.h"
#include "engine/SceneObject.h"

namespace battle {

void ProjectileInfo::Describe(engine::TypeBuilder<ProjectileInfo>& type) {
  using Self = ProjectileInfo;
  type.Name("ProjectileInfo");
  type.Fields<&Self::projectile, &Self::startFrame, &Self::loop, &Self::maxLoopTimes,
              &Self::loopIntervalFrame, &Self::offset, &Self::rotation, &Self::placeOnGround>();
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
  using Self = BatchProjectileInfo;
  type.Name("BatchProjectileInfo");
  type.Fields<&Self::projectile, &Self::startFrame, &Self::count, &Self::baseRotation, &Self::distanceMin,
              &Self::distanceMax, &Self::heightOffset, &Self::baseDirectionMode, &Self::directionMode,
              &Self::facingMode, &Self::deltaAngle, &Self::placeOnGround>();
}

void BatchProjectileInfoByTime::Describe(engine::TypeBuilder<BatchProjectileInfoByTime>& type) {
  type.Name("BatchProjectileInfoByTime").Base<BatchProjectileInfo>();
  type.Fields<&BatchProjectileInfoByTime::startTime>();
}

void DescribeType(engine::TypeBuilder<PlacePointInfo::SelctionType>& type) {
  using E = PlacePointInfo::SelctionType;
  type.Name("PlacePointInfo.SelctionType");
  type.Enumerator("Closest", E::Closest).Enumerator("Randomly", E::Randomly);
}

void PlacePointInfo::Describe(engine::TypeBuilder<PlacePointInfo>& type) {
  type.Name("PlacePointInfo");
  type.Fields<&PlacePointInfo::selectionType, &PlacePointInfo::pointObjectNames>();
}

void ProjectileAttackInfo::Describe(engine::TypeBuilder<ProjectileAttackInfo>& type) {
  using Self = ProjectileAttackInfo;
  type.Name("ProjectileAttackInfo").Base<AttackInfo>();
  type.Fields<&Self::loopIntervalTime, &Self::loopEndTime, &Self::startTime, &Self::endTime>();
}

}  // namespace battle
