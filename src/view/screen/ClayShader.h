// Draws a camera's picture with dots of clay on a background. An atlas contains the backgrounds.
#pragma once

#include "view/screen/PostEffectsBase.h"

namespace battle {

class ClayShader final : public engine::Component, public engine::CameraFilter {
 public:
  static void Describe(engine::TypeBuilder<ClayShader>& type);

  // While the game runs, these values replace `DotSize` and `Threshold` of all instances.
  static inline float ChangeDotSize = 0;
  static inline float ChangeThreshold = 0;

  float Background = 0;  // number of the background in the atlas, from 0 to 8
  float DotSize = 1;
  float Inverse = 0;  // if 1, dots and background are swapped
  float Threshold = 0;
  // Atlas of the pictures that can lie behind the clay dots; part of the program's built-in content.
  engine::Ref<engine::Texture> Texture2;

  void OnStarted() override;
  void OnFrame() override;
  void OnDisabled() override { SCMaterial_.reset(); }
  void OnRenderImage(engine::RenderTexture& source, engine::RenderTexture* target) override;

 private:
  engine::Ref<engine::Shader> SCShader_;
  std::unique_ptr<engine::Material> SCMaterial_;
  float TimeX_ = 1;
};

}  // namespace battle
