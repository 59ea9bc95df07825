// Float utilities, and random directions and ratios that draw from the simulation's generator.
#pragma once

#include "engine/base/Geometry.h"
#include "math/LQuaternion.h"

namespace Lockstep::Math {

struct MathHelper {
  static int32_t FloorToInt(double v) { return engine::TruncateTo<int32_t>(std::floor(v)); }
  static LFloat CosDegree(LFloat degree) { return LMath::Cos(degree * LMath::Deg2Rad); }

  // A random ratio from 0 to `max`; draws one random number.
  static float RandomRatio(float max);
  // Draws no random number if `ratio` is 0 or less.
  static bool TestRatio(float ratio);

  // A random rotation about the vertical axis, or its forward direction; each draws one random number.
  static LQuaternion LRandomRatationByUp();
  static LVector3 LRandomForward();

  // ---- Nothing in the program calls these.
  static bool Diff(float a, float b, float epsilon) { return std::abs(a - b) > epsilon; }
  static constexpr double Clamp(double v, double min, double max) {
    return v < min ? min : v > max ? max : v;
  }
  static constexpr double Max(double v1, double v2) { return v1 < v2 ? v2 : v1; }
  static int32_t CeilToInt(double v) { return engine::TruncateTo<int32_t>(std::ceil(v)); }
  static float CosDegree(float degree) { return std::cos(degree * engine::kDegreesToRadians); }
  // LRandomRatationByUp and LRandomForward in floats. Call only in a tick: they draw random numbers too.
  static engine::Quaternion RandomRatationByUp();
  static engine::Vector3 RandomForward();
};

}  // namespace Lockstep::Math
