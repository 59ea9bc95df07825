/*
 * Flattens vectors onto the xz plane and turns them about the up axis, with one version for the
 * simulation's vectors and one for the engine's.
 */
#include "core/Directions.h"

#include "math/LQuaternion.h"

namespace CommonExtern {

LVector3 ClearY(const LVector3& vec) {
  return {vec.x, LFloat::zero, vec.z};
}
engine::Vector3 ClearY(engine::Vector3 vec) {
  return {vec.x, 0, vec.z};
}

LVector3 ClearYAndNormalize(const LVector3& vec) {
  const LVector3 flat = ClearY(vec);
  // A vector such as (0, 5, 0) has no direction left once flattened, so forward is returned
  // instead.
  return flat == LVector3::zero ? LVector3::forward : flat.normalized();
}
engine::Vector3 ClearYAndNormalize(engine::Vector3 vec) {
  const engine::Vector3 flat = ClearY(vec);
  return flat == engine::Vector3::Zero() ? engine::Vector3::Forward() : flat.Normalized();
}

LVector3 RotateByUp(const LVector3& vec, LFloat angle) {
  return Lockstep::Math::LQuaternion::AngleAxis(angle, LVector3::up) * vec;
}
engine::Vector3 RotateByUp(engine::Vector3 vec, float angle) {
  return engine::Quaternion::AngleAxis(angle, engine::Vector3::Up()) * vec;
}

}  // namespace CommonExtern
