/*
 * Describes how a puppet is summoned, with all settings as fields and a few of them as properties,
 * too.
 */
#include "battle/data/PuppetInfo.h"

#include "core/FixedPointFields.h"

namespace battle {

void PuppetInfo::Describe(engine::TypeBuilder<PuppetInfo>& type) {
  using Self = PuppetInfo;
  type.Fields<&Self::puppetID, &Self::startFrame, &Self::positionMode, &Self::facingMode,
              &Self::positionOffset, &Self::distanceMin, &Self::distanceMax, &Self::angleMin, &Self::angelMax,
              &Self::placePointInfo, &Self::dieWithOwner, &Self::isGhost, &Self::getAttackDetailFromOwner,
              &Self::lockAttackTarget, &Self::placeOnGround>();
  // A PuppetInfo can be constructed without arguments, but placement and timing aren't among its
  // properties.
  type.Constructor<>()
      .Properties<&Self::puppetID, &Self::dieWithOwner, &Self::isGhost, &Self::getAttackDetailFromOwner>();
}

}  // namespace battle
