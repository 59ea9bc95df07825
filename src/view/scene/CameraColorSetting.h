// Colour correction for the main camera, set by the scene.
#pragma once

#include "engine/scene/rendering/ColorAdjust.h"
#include "view/camera/GameMainCamera.h"

namespace battle {

class CameraColorSetting final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CameraColorSetting>& type) {
    using Self = CameraColorSetting;
    type.Base<Component>().Fields<&Self::red, &Self::green, &Self::blue, &Self::brightness>();
  }

  float red = 1;
  float green = 1;
  float blue = 1;
  float brightness = 1;

  // Waits until there is a main camera with the component `ColorAdjust`, and then sets its values once.
  void OnFrame() override {
    if (colorRGB_) return;
    const engine::Camera* const camera = GameMainCamera::Instance->camera();
    colorRGB_ = camera ? camera->GetComponent<engine::ColorAdjust>() : nullptr;
    if (!colorRGB_) return;
    colorRGB_->SetEnabled(true);
    colorRGB_->red = red;
    colorRGB_->green = green;
    colorRGB_->blue = blue;
    colorRGB_->brightness = brightness;
  }
  void OnEnabled() override {
    if (colorRGB_) colorRGB_->SetEnabled(true);
  }
  void OnDisabled() override {
    if (colorRGB_) colorRGB_->SetEnabled(false);
  }

 private:
  engine::Ref<engine::ColorAdjust> colorRGB_;
};

}  // namespace battle
