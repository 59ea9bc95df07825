// Multiplies red, green and blue of a camera's picture by a factor each, and all three by the brightness.
#pragma once

#include "engine/SceneObject.h"
#include "engine/scene/rendering/Graphics.h"
#include "engine/scene/rendering/RenderHooks.h"

namespace engine {

class ColorAdjust final : public Component, public CameraFilter {
 public:
  static void Describe(TypeBuilder<ColorAdjust>& type) {
    using Self = ColorAdjust;
    type.In("Engine").Base<Component>().Base<CameraFilter>();
    type.Fields<&Self::red, &Self::green, &Self::blue, &Self::brightness>();
  }

  float red = 1;
  float green = 1;
  float blue = 1;
  float brightness = 1;

  void OnRenderImage(RenderTexture& source, RenderTexture* target) override {
    if (!material_) material_ = Material::Make(Shader::Find("Screen/ColorAdjust"));
    material_->SetVector("_Factors", {red * brightness, green * brightness, blue * brightness, 1});
    // A missing shader leaves the picture as it is.
    Graphics::current->Copy(&source, target, material_.get(), 0);
  }

 private:
  std::unique_ptr<Material> material_;
};

}  // namespace engine
