// The sky of a scene, for the main camera and others that use `SkyBoxSettingApply`.
#pragma once

#include "engine/scene/rendering/RenderSettings.h"
#include "engine/scene/rendering/Skybox.h"
#include "view/camera/GameMainCamera.h"

namespace battle {

class SkyBoxSetting final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<SkyBoxSetting>& type) {
    type.Base<Component>().Fields<&SkyBoxSetting::material>();
  }
  // Gives a camera the current scene's sky. Does nothing if either is missing.
  static void SetSkyBox(engine::Skybox* sky) {
    if (current && sky) sky->material = current->material;
  }

  engine::Ref<engine::Material> material;

  void OnCreated() override {
    current = this;
    engine::Service<engine::RenderSettings>().skybox = material;
    Listen(GameMainCamera::instance().onGameMainCameraChanged, &SkyBoxSetting::OnCameraChanged);
  }
  void OnDestroyed() override {
    if (current != this) return;
    current = nullptr;
    engine::Service<engine::RenderSettings>().skybox = nullptr;
  }

 private:
  void OnCameraChanged(engine::Camera* camera) {
    auto* const sky = camera ? camera->GetComponent<engine::Skybox>() : nullptr;
    if (sky) sky->material = material;
  }

  static inline engine::Ref<SkyBoxSetting> current;
};

// Applies the scene's sky to the camera on its object.
class SkyBoxSettingApply final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<SkyBoxSettingApply>& type) { type.Base<Component>(); }
  void OnStarted() override { SkyBoxSetting::SetSkyBox(GetComponent<engine::Skybox>()); }
};

}  // namespace battle
