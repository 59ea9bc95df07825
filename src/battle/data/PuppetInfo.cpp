#include "battle/data/PuppetInfo.h"

#include "core/FixedPointFields.h"

namespace battle {

void DescribeType(engine::TypeBuilder<PuppetInfo::PositionMode>& type) {
  using M = PuppetInfo::PositionMode;
  type.Name("PuppetInfo.PositionMode").Enumerator("RandomInRange", M::RandomInRange);
  type.Enumerator("AttachToTarget", M::AttachToTarget);
  type.Enumerator("AttachToTargetInitPos", M::AttachToTargetInitPos);
  type.Enumerator("PlaceAtPoint", M::PlaceAtPoint).Enumerator("PlaceAtThrowPoint", M::PlaceAtThrowPoint);
}

void DescribeType(engine::TypeBuilder<PuppetInfo::FacingMode>& type) {
  using M = PuppetInfo::FacingMode;
  type.Name("PuppetInfo.FacingMode")
      .Enumerator("SameAsOwner", M::SameAsOwner)
      .Enumerator("Random", M::Random);
  type.Enumerator("SameAsPoint", M::SameAsPoint);
}

void PuppetInfo::Describe(engine::TypeBuilder<PuppetInfo>& type) {
  using Self = PuppetInfo;
  type.Name("PuppetInfo")
      .Fields<&Self::puppetID, &Self::startFrame, &Self::positionMode, &Self::facingMode,
              &Self::positionOffset, &Self::distanceMin, &Self::distanceMax, &Self::angleMin, &Self::angelMax,
              &Self::placePointInfo, &Self::dieWithOwner, &Self::isGhost, &Self::getAttackDetailFromOwner,
              &Self::lockAttackTarget, &Self::placeOnGround>();
  type.Constructor<>()
      .Properties<&Self::puppetID, &Self::dieWithOwner, &Self::isGhost, &Self::getAttackDetailFromOwner>();
}

}  // namespace battle
