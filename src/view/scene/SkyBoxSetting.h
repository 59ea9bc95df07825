// The sky of a scene.
#pragma once

#include "engine/Component.h"
#include "engine/Service.h"
#include "engine/stage/rendering/RenderSettings.h"

namespace battle {

class SkyBoxSetting final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<SkyBoxSetting>& type) {
    type.Name("SkyBoxSetting").Base<Component>().Fields<&SkyBoxSetting::material>();
  }

  engine::Ref<engine::Material> material;

  void OnCreated() override {
    current = this;
    engine::Service<engine::RenderSettings>().skybox = material;
  }
  void OnDestroyed() override {
    if (current != this) return;
    current = nullptr;
    engine::Service<engine::RenderSettings>().skybox = nullptr;
  }

 private:
  static inline engine::Ref<SkyBoxSetting> current;
};

}  // namespace battle
