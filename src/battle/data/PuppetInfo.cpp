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
  type.Name("PuppetInfo").Field("puppetID", &Self::puppetID).Field("startFrame", &Self::startFrame);
  type.Field("positionMode", &Self::positionMode).Field("facingMode", &Self::facingMode);
  type.Field("positionOffset", &Self::positionOffset).Field("distanceMin", &Self::distanceMin);
  type.Field("distanceMax", &Self::distanceMax).Field("angleMin", &Self::angleMin);
  type.Field("angelMax", &Self::angelMax).Field("placePointInfo", &Self::placePointInfo);
  type.Field("dieWithOwner", &Self::dieWithOwner).Field("isGhost", &Self::isGhost);
  type.Field("getAttackDetailFromOwner", &Self::getAttackDetailFromOwner);
  type.Field("lockAttackTarget", &Self::lockAttackTarget).Field("placeOnGround", &Self::placeOnGround);
}

}  // namespace battle
