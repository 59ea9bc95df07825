// Sets the direction of the light that casts flat shadows, for all shaders.
#pragma once

#include "engine/Component.h"

namespace battle {

class PlanarShadowSetting final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<PlanarShadowSetting>& type) {
    type.Base<Component>();
    type.Fields<&PlanarShadowSetting::lightRotation>()
        .InertFields<&PlanarShadowSetting::shadowHeightOffset>();
  }

  // The setting of the scene that was created last.
  static inline engine::Ref<PlanarShadowSetting> current;

  engine::Vector3 lightRotation{45, 45, 0};
  float shadowHeightOffset = 0;

  void Apply() const;
  void OnCreated() override { current = this; }
  void OnStarted() override { Apply(); }
};

}  // namespace battle
