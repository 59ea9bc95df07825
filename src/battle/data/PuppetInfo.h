// How an attack summons a puppet.
#pragma once

#include "battle/data/ProjectileInfo.h"

namespace battle {

struct PuppetInfo {
  enum class PositionMode : int32_t {
    RandomInRange,
    AttachToTarget,
    AttachToTargetInitPos,
    PlaceAtPoint,
    PlaceAtThrowPoint
  };
  enum class FacingMode : int32_t { SameAsOwner, Random, SameAsPoint };
  static void Describe(engine::TypeBuilder<PuppetInfo>& type);

  int32_t puppetID = 0;
  int32_t startFrame = 0;
  PositionMode positionMode = PositionMode::RandomInRange;
  FacingMode facingMode = FacingMode::SameAsOwner;
  LVector3 positionOffset;
  LFloat distanceMin;
  LFloat distanceMax;
  LFloat angleMin;  // degrees
  LFloat angelMax;
  PlacePointInfo placePointInfo;
  bool dieWithOwner = false;
  bool isGhost = false;
  bool getAttackDetailFromOwner = false;  // the puppet's hits count as those of the state that summoned it
  bool lockAttackTarget = false;
  bool placeOnGround = false;
};

}  // namespace battle
