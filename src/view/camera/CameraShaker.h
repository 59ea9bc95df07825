// Shakes a camera at random for a short time.
#pragma once

#include "battle/data/CameraTypes.h"
#include "engine/Component.h"

namespace battle {

struct CameraShakeArgs {
  static void Describe(engine::TypeBuilder<CameraShakeArgs>& type);
  float duration = 0.1f;  // seconds
  engine::Vector3 positionExtents;
  engine::Vector3 rotationExtents;  // largest rotation, in degrees
};

class CameraShaker final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CameraShaker>& type);

  CameraShakeArgs argsWeak{0.1f, {0.1f, 0.1f, 0.1f}, {}};
  CameraShakeArgs argsNormal{0.1f, {0.2f, 0.2f, 0.2f}, {}};
  CameraShakeArgs argsStrong{0.1f, {0.4f, 0.4f, 0.4f}, {}};
  CameraShakeArgs argsHitBlock{0.1f, {0.4f, 0.4f, 0.4f}, {}};

  // Starts to shake the camera. Ends a shake that is still running.
  void Shake(CameraShakeIntensity intensity);
  bool isShaking() const { return restTime_ > 0; }
  engine::Vector3 localPosition() const { return localPosition_; }
  engine::Vector3 localEulerAngles() const { return localEulerAngles_; }

  void OnFrame() override;

 private:
  CameraShakeArgs args_;
  float restTime_ = 0;
  engine::Vector3 localPosition_;
  engine::Vector3 localEulerAngles_;
};

}  // namespace battle
