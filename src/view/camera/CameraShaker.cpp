/*
 * Draws a new random offset and rotation in each frame while a shake lasts. It doesn't move the
 * camera itself: others read the two values while `isShaking` is true.
 */
#include "view/camera/CameraShaker.h"

#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/World.h"

namespace battle {

void CameraShakeArgs::Describe(engine::TypeBuilder<CameraShakeArgs>& type) {
  using Self = CameraShakeArgs;
  type.Fields<&Self::duration, &Self::positionExtents, &Self::rotationExtents>();
}

void CameraShaker::Describe(engine::TypeBuilder<CameraShaker>& type) {
  using Self = CameraShaker;
  type.Base<Component>();
  type.Fields<&Self::argsWeak, &Self::argsNormal, &Self::argsStrong, &Self::argsHitBlock>();
}

void CameraShaker::Shake(CameraShakeIntensity intensity) {
  switch (intensity) {
    case CameraShakeIntensity::Normal:
      args_ = argsNormal;
      break;
    case CameraShakeIntensity::Weak:
      args_ = argsWeak;
      break;
    case CameraShakeIntensity::Strong:
      args_ = argsStrong;
      break;
    case CameraShakeIntensity::HitBlock:
      args_ = argsHitBlock;
      break;
    default:
      // An unknown intensity leaves a running shake as it is.
      return;
  }
  restTime_ = args_.duration;
  // Clears the last shake's values, which could be read before `OnFrame` draws new ones.
  localPosition_ = localEulerAngles_ = {};
}

void CameraShaker::OnFrame() {
  const engine::FrameTime& time = engine::Service<engine::World>().GetTime();
  // While the game is paused, the shake neither runs on nor changes its values.
  if (time.scale <= 0 || restTime_ <= 0) return;
  restTime_ -= time.delta;
  const auto draw = [&random = engine::Service<engine::Random>()](engine::Vector3 extents) {
    const float x = random.Between(-extents.x, extents.x);
    const float y = random.Between(-extents.y, extents.y);
    const float z = random.Between(-extents.z, extents.z);
    return engine::Vector3{x, y, z};
  };
  // Extents are along the camera's own axes, so the offset is turned into world axes. An extent of
  // 0.2 gives values from -0.2 to 0.2.
  localPosition_ = GetTransform().GetRotation() * draw(args_.positionExtents);
  localEulerAngles_ = draw(args_.rotationExtents);
}

}  // namespace battle
