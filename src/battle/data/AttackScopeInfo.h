// The shapes that show a player where an aimed skill will strike.
#pragma once

#include "engine/TypeBuilder.h"
#include "math/LFloat.h"

namespace battle {

using Lockstep::Math::LFloat;

struct AttackScopeInfo {
  static void Describe(engine::TypeBuilder<AttackScopeInfo>& type);
  std::string originFloder = "Assets\\GameResources\\Art\\FX\\Cyl\\Materials\\";
  std::string fileSuffix = ".mat";
  std::string materialName;

  std::string GetMaterialAssetsPath() const { return originFloder + materialName + fileSuffix; }
};

struct SectorInfo : AttackScopeInfo {
  static void Describe(engine::TypeBuilder<SectorInfo>& type);
  float angle = 0;  // degrees
  float radius = 0;
};

struct LineInfo : AttackScopeInfo {
  static void Describe(engine::TypeBuilder<LineInfo>& type);
  float distance = 0;
  float width = 0;
  engine::Vector3 dirRotation;
};

// A lobbed flight that lands at the height where it began.
struct ParabolaInfo : AttackScopeInfo {
  static void Describe(engine::TypeBuilder<ParabolaInfo>& type);
  LFloat moveRange;                          // distance flown when the player aims as far as possible
  LFloat totalMoveTime;                      // seconds of a flight over `moveRange`
  LFloat minFactor = LFloat::FromRaw(2000);  // shortest aim, as a fraction of `moveRange`
  LFloat skillCircle;                        // radius of the circle shown at the target
  LFloat parabolaAngle = LFloat::f45;        // degrees above the ground at the start

  // Results of the last CalculMoveTime.
  LFloat parabolaSpeed;
  LFloat gravity;
  LFloat vSin;  // upward part of the speed
  LFloat vCos;  // forward part of the speed

  bool IsVaild() const { return moveRange != LFloat::zero && totalMoveTime != LFloat::zero; }
  // Returns the seconds of a flight over the fraction `factor` of `moveRange`.
  LFloat CalculMoveTime(LFloat factor);
};

}  // namespace battle
