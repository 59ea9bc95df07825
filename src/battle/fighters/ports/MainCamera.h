// The camera that follows this device's player. It is only told things; nothing simulated reads it.
#pragma once

#include "battle/data/CameraTypes.h"
#include "engine/Transform.h"

namespace battle {

class MainCamera {
 public:
  // Null where nobody watches.
  static inline MainCamera* current = nullptr;

  virtual ~MainCamera() = default;
  virtual void Shake(CameraShakeIntensity intensity) = 0;
  // Helps the view after a running player, or towards its opponent; the latter tells whether it did.
  virtual void DoRunRot(float delta) = 0;
  virtual bool DoRunRotOppo(const engine::Transform& self, const engine::Transform& lookTarget,
                            bool isDodging) = 0;
};

}  // namespace battle
