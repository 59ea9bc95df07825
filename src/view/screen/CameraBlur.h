// Blurs all that a camera shows, as behind a menu.
#pragma once

#include "view/screen/PostEffectsBase.h"

namespace battle {

class CameraBlur final : public PostEffectsBase {
 public:
  static void Describe(engine::TypeBuilder<CameraBlur>& type) {
    type.Name("CameraBlur").Base<PostEffectsBase>().Field("blurPower", &CameraBlur::blurPower);
    type.Field("downSample", &CameraBlur::downSample).Field("iterations", &CameraBlur::iterations);
  }

  float blurPower = 1;  // how much wider each round gets
  int32_t downSample = 4;
  int32_t iterations = 2;

  void OnCreated() override {
    blurMaterial_ = CreateMaterial(engine::Shader::Find("Custom/QJ/Camera/NewBloom"));
  }
  void OnRenderImage(engine::RenderTexture& source, engine::RenderTexture* target) override {
    engine::Graphics& graphics = *engine::Graphics::current;
    if (!blurMaterial_) return graphics.Copy(&source, target);
    const Temporary blurred =
        ReduceAndBlur(graphics, source, *blurMaterial_, downSample, iterations, blurPower);
    graphics.Copy(&*blurred, target, blurMaterial_.get(), 0);
  }

 private:
  std::unique_ptr<engine::Material> blurMaterial_;
};

}  // namespace battle
