#include "battle/data/AttackScopeInfo.h"

#include "core/FixedPointFields.h"
#include "math/LMath.h"

namespace battle {

void AttackScopeInfo::Describe(engine::TypeBuilder<AttackScopeInfo>& type) {
  type.Name("AttackScopeInfo");
  type.Field("originFloder", &AttackScopeInfo::originFloder);
  type.Field("fileSuffix", &AttackScopeInfo::fileSuffix);
  type.Field("materialName", &AttackScopeInfo::materialName);
}

void SectorInfo::Describe(engine::TypeBuilder<SectorInfo>& type) {
  type.Name("SectorInfo").Base<AttackScopeInfo>();
  type.Field("angle", &SectorInfo::angle).Field("radius", &SectorInfo::radius);
}

void LineInfo::Describe(engine::TypeBuilder<LineInfo>& type) {
  type.Name("LineInfo").Base<AttackScopeInfo>();
  type.Field("distance", &LineInfo::distance).Field("width", &LineInfo::width);
  type.Field("dirRotation", &LineInfo::dirRotation);
}

void ParabolaInfo::Describe(engine::TypeBuilder<ParabolaInfo>& type) {
  type.Name("ParabolaInfo").Base<AttackScopeInfo>();
  type.Field("moveRange", &ParabolaInfo::moveRange).Field("totalMoveTime", &ParabolaInfo::totalMoveTime);
  type.Field("minFactor", &ParabolaInfo::minFactor).Field("skillCircle", &ParabolaInfo::skillCircle);
  type.Field("parabolaAngle", &ParabolaInfo::parabolaAngle);
}

LFloat ParabolaInfo::CalculMoveTime(LFloat factor) {
  using Lockstep::Math::LMath;
  factor = LMath::Clamp(factor, minFactor, LFloat::one);
  const LFloat range = moveRange * factor;
  const LFloat time = totalMoveTime * factor;
  const LFloat angle = parabolaAngle * LMath::Deg2Rad;
  parabolaSpeed = range / (time * LMath::Cos(angle));
  vSin = parabolaSpeed * LMath::Sin(angle);
  vCos = parabolaSpeed * LMath::Cos(angle);
  gravity = vSin * LFloat::two / time;
  return time;
}

}  // namespace battle
