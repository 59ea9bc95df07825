// Where the light of flat shadows comes from, told to all shaders.
#pragma once

#include "engine/Component.h"

namespace battle {

class PlanarShadowSetting final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<PlanarShadowSetting>& type) {
    type.Name("PlanarShadowSetting").Base<Component>();
    type.Fields<&PlanarShadowSetting::lightRotation>();
  }

  engine::Vector3 lightRotation{45, 45, 0};

  void Apply() const;
  void OnStarted() override { Apply(); }
};

}  // namespace battle
