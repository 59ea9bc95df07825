// Tilts a camera slightly when the device is tilted.
#pragma once

#include "engine/Component.h"

namespace battle {

class CameraGyroController final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CameraGyroController>& type) { type.Base<Component>(); }

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;

 private:
  engine::Vector3 originRot_;
  engine::Vector3 rot_;
  float velX_ = 0;
  float velY_ = 0;
};

}  // namespace battle
