// Lets the bright parts of a camera's picture glow. For this they are blurred in four copies, whose sizes
// don't depend on the screen's.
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

  // A copy of the picture's bright parts. It is blurred in two steps; `half` is the result of the first.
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
  std::array<Level, 4> levels_;  // copies with a size of 256, 128, 64 and 32 pixels
};

}  // namespace battle
