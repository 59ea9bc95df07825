// Lets bright parts of a camera's picture shine over what is beside them, near and far. It blurs them at four
// sizes, which don't grow with the screen.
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

  // What one size of the glow goes through: the bright parts, blurred one way, then the other.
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
  std::array<Level, 4> levels_;  // from 256 pixels down to 32
};

}  // namespace battle
