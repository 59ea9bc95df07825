// Blurs everything that a camera draws, for example behind a menu.
#pragma once

#include "engine/base/Log.h"
#include "view/ScenePath.h"
#include "view/screen/PostEffectsBase.h"

namespace battle {

// Looks up the shader once at creation. Each picture is then made smaller and blurred in a
// temporary target, which the last copy draws to the camera's target with pass 0. Without a
// material the picture is copied unchanged, so a missing shader costs the blur but not the
// picture.
class CameraBlur final : public PostEffectsBase {
 public:
  static void Describe(engine::TypeBuilder<CameraBlur>& type);

  float blurPower = 1;  // how much stronger the blur gets with each iteration
  int32_t downSample = 4;
  int32_t iterations = 2;

  void OnCreated() override {
    const auto* const shader = engine::Shader::Find("Custom/QJ/Camera/NewBloom");
    if (shader) blurMaterial_ = CreateMaterial(shader);
    if (blurMaterial_) return;
    // A null shader means that the search failed; otherwise the shader exists and creating the
    // material failed.
    engine::Log::Error(shader ? "[{0}] can't create material to blur the Camera"
                              : "[{0}] can't find bloomShader to blur the Camera",
                       GetScenePath(GetSceneObject()));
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
