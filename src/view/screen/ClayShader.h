// Draws a camera's picture as clay dots on a background from an atlas.
#pragma once

#include "view/screen/PostEffectsBase.h"

namespace battle {

class ClayShader final : public engine::Component, public engine::CameraFilter {
 public:
  static void Describe(engine::TypeBuilder<ClayShader>& type);

  // Set these to change all instances at run time.
  static inline float ChangeDotSize = 0;
  static inline float ChangeThreshold = 0;

  float Background = 0;  // cell of the atlas, from 0 to 8
  float DotSize = 1;
  float Inverse = 0;  // 1 swaps dots and background
  float Threshold = 0;
  engine::Ref<engine::Texture> Texture2;  // the atlas, which is built in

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
