// Switches the fog on or off for the camera on the same object, whatever the scene has set.
#pragma once

#include "engine/Component.h"
#include "engine/Service.h"
#include "engine/scene/rendering/RenderHooks.h"
#include "engine/scene/rendering/RenderSettings.h"

namespace battle {

class RenderToggle final : public engine::Component, public engine::CameraHook {
 public:
  static void Describe(engine::TypeBuilder<RenderToggle>& type) {
    type.Base<Component>().Base<engine::CameraHook>();
    type.Fields<&RenderToggle::enableFog>();
  }

  bool enableFog = false;

  void OnBeforeRender() override {
    previousFogState_ = std::exchange(engine::Service<engine::RenderSettings>().fog, enableFog);
  }
  void OnAfterRender() override { engine::Service<engine::RenderSettings>().fog = previousFogState_; }

 private:
  bool previousFogState_ = false;
};

}  // namespace battle
