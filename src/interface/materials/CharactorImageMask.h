// Draws a portrait inside the frame that its object's widget shows.
#pragma once

#include "interface/materials/PictureMask.h"

namespace interface {

class CharactorImageMask final : public PictureMask {
 public:
  static void Describe(engine::TypeBuilder<CharactorImageMask>& type);

  engine::Ref<engine::Texture> charactorMaskTex;
  engine::Ref<engine::Texture> charactorTex;
  float lum = 0.7f;
  engine::Vector4 pos{1.1f, 0.05f, 0.95f, -0.06f};

  // Shows another portrait. Null keeps the present one.
  void SetCharactorTex(engine::Texture* texture);

 private:
  const char* GetShaderName() const override { return "Custom/QJ/CharactorImageMask"; }
  void Prepare(engine::Material& material) override;
  void UpdateMaterial(engine::Material& material) override;
};

}  // namespace interface
