/*
 * Turns single draws from the simulation's generator into ratios, rotations and directions.
 */
#include "core/MathHelper.h"

#include "core/UtilExRandom.h"

namespace Lockstep::Math {
namespace {

LFloat RandomDegrees() {
  return UtilEx::RandomRange(LFloat::zero, LFloat::f360);
}

}  // namespace

float MathHelper::RandomRatio(float max) {
  // A draw of 2500 with a `max` of 2 gives 2500 / 10000 * 2 = 0.5.
  return static_cast<float>(UtilEx::RandomRange(0, UtilEx::kRatioMax)) / 10000.0f * max;
}

bool MathHelper::TestRatio(float ratio) {
  // Drawing here as well would shift all later random numbers of the simulation.
  if (ratio <= 0) return false;
  // Strictly greater: a ratio of 0.25 succeeds for a draw of 2499 but not for 2500.
  return ratio > RandomRatio(1);
}

LQuaternion MathHelper::LRandomRatationByUp() {
  return LQuaternion::AngleAxis(RandomDegrees(), LVector3::up);
}

LVector3 MathHelper::LRandomForward() {
  return LRandomRatationByUp() * LVector3::forward;
}

engine::Quaternion MathHelper::RandomRatationByUp() {
  return engine::Quaternion::AngleAxis(RandomDegrees().ToFloat(), engine::Vector3::Up());
}

engine::Vector3 MathHelper::RandomForward() {
  return RandomRatationByUp() * engine::Vector3::Forward();
}

}  // namespace Lockstep::Math
