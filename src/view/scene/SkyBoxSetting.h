// The sky of a scene. The main camera shows it, and other cameras with the component `SkyBoxSettingApply`.
#pragma once

#include "battle/room/InMatch.h"
#include "engine/scene/rendering/RenderSettings.h"
#include "engine/scene/rendering/Skybox.h"
#include "view/camera/GameMainCamera.h"

namespace battle {

class SkyBoxSetting final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<SkyBoxSetting>& type) {
    type.Base<Component>().Fields<&SkyBoxSetting::material>();
  }
  // Lets a camera's `sky` show the sky of the current scene. Does nothing if one of them is missing.
  static void SetSkyBox(engine::Skybox* sky) {
    if (current && sky) sky->material = current->material;
  }

  engine::Ref<engine::Material> material;

  void OnCreated() override {
    // The sky of a victory or an entrance is created with the stage, but waits until it is shown.
    if (CanTakePart(GetSceneObject())) Begin();
  }
  void OnEnabled() override {
    if (!hasBegun_) Begin();
  }
  void OnDestroyed() override {
    if (current != this) return;
    current = nullptr;
    engine::Service<engine::RenderSettings>().skybox = nullptr;
  }

 private:
  void Begin() {
    hasBegun_ = true;
    current = this;
    engine::Service<engine::RenderSettings>().skybox = material;
    Listen(GameMainCamera::Instance->onGameMainCameraChanged, &SkyBoxSetting::OnCameraChanged);
  }
  void OnCameraChanged(engine::Camera* camera) {
    auto* const sky = camera ? camera->GetComponent<engine::Skybox>() : nullptr;
    if (sky) sky->material = material;
  }

  bool hasBegun_ = false;
  static inline engine::Ref<SkyBoxSetting> current;
};

// Lets the camera on the same object show the scene's sky.
class SkyBoxSettingApply final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<SkyBoxSettingApply>& type) { type.Base<Component>(); }
  void OnStarted() override { SkyBoxSetting::SetSkyBox(GetComponent<engine::Skybox>()); }
};

}  // namespace battle
