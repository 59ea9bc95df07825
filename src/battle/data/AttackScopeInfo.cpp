/*
 * Lists the fields of the aiming shapes for the type system and works out the flight of a lobbed
 * skill from how far the player aims.
 */
#include "battle/data/AttackScopeInfo.h"

#include "core/FixedPointFields.h"
#include "math/LMath.h"

namespace battle {

void AttackScopeInfo::Describe(engine::TypeBuilder<AttackScopeInfo>& type) {
  using Self = AttackScopeInfo;
  type.Fields<&Self::materialName>().InertFields<&Self::originFloder, &Self::fileSuffix>();
}

void SectorInfo::Describe(engine::TypeBuilder<SectorInfo>& type) {
  type.Base<AttackScopeInfo>();
  type.Fields<&SectorInfo::angle, &SectorInfo::radius>();
}

void LineInfo::Describe(engine::TypeBuilder<LineInfo>& type) {
  using Self = LineInfo;
  type.Base<AttackScopeInfo>();
  type.Fields<&Self::distance, &Self::width, &Self::dirRotation>();
}

void ParabolaInfo::Describe(engine::TypeBuilder<ParabolaInfo>& type) {
  using Self = ParabolaInfo;
  type.Base<AttackScopeInfo>();
  type.Fields<&Self::moveRange, &Self::totalMoveTime, &Self::minFactor, &Self::skillCircle,
              &Self::parabolaAngle>();
}

LFloat ParabolaInfo::CalculMoveTime(LFloat factor) {
  using Lockstep::Math::LMath;
  // A `minFactor` above 0 keeps `time` from becoming 0, by which the lines below divide.
  factor = LMath::Clamp(factor, minFactor, LFloat::one);
  const LFloat range = moveRange * factor;
  const LFloat time = totalMoveTime * factor;
  const LFloat angle = parabolaAngle * LMath::Deg2Rad;
  parabolaSpeed = range / (time * LMath::Cos(angle));
  vSin = parabolaSpeed * LMath::Sin(angle);
  vCos = parabolaSpeed * LMath::Cos(angle);
  // The upward speed must turn from `vSin` to `-vSin` within the flight. Range 10, time 1, 45
  // degrees and factor 0.5 give range 5, time 0.5, both speeds about 10 and gravity 40; factor 1
  // gives the same speeds but gravity 20.
  gravity = vSin * LFloat::two / time;
  return time;
}

}  // namespace battle
