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

  // Returns the setting of the scene that was created last.
  static PlanarShadowSetting* current() { return current_.Get(); }

  engine::Vector3 lightRotation{45, 45, 0};
  float shadowHeightOffset = 0;

  void Apply() const;
  void OnCreated() override { current_ = this; }
  void OnStarted() override { Apply(); }

 private:
  static inline engine::Ref<PlanarShadowSetting> current_;
};

}  // namespace battle
