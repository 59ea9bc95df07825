// Makes bright parts of a camera's picture glow. Blurs them at four fixed sizes, whatever the screen's size.
#pragma once

#include <array>

#include "view/screen/PostEffectsBase.h"

namespace battle {

class HdrGlowFilter final : public engine::Component, public engine::CameraFilter {
 public:
  static void Describe(engine::TypeBuilder<HdrGlowFilter>& type) {
    type.Base<Component>().Base<engine::CameraFilter>();
  }

  void OnStarted() override;
  void OnDisabled() override { SCMaterial_.reset(); }
  void OnRenderImage(engine::RenderTexture& source, engine::RenderTexture* target) override;

 private:
  using Texture = std::unique_ptr<engine::RenderTexture>;
  using Material = std::unique_ptr<engine::Material>;

  // One size of the glow: the bright parts, blurred in one direction, then in the other.
  struct Level {
    Texture bright;
    Texture half;
    Texture blurred;
    Material blur;
  };
  engine::Ref<engine::Shader> SCShader_;
  Material SCMaterial_;
  Material SCMaterialLight_;
  Material SCMaterialLightAll_;
  Material SCMaterialLightCom_;
  Texture tempHalf_;
  Texture tempall_;
  std::array<Level, 4> levels_;  // from 256 down to 32 pixels
};

}  // namespace battle
