// Shows only a part of a picture: a window. Covers the rest with a colour or with another picture.
#pragma once

#include "interface/materials/MaskWindow.h"
#include "interface/materials/PictureMask.h"

namespace interface {

class ColorMask final : public PictureMask, public MaskWindow {
 public:
  static void Describe(engine::TypeBuilder<ColorMask>& type);
  engine::Ref<engine::Texture> imageMask;

 private:
  const char* GetShaderName() const override { return "Custom/QJ/ColorMask"; }
  void Prepare(engine::Material& material) override;
  void UpdateMaterial(engine::Material& material) override;
};

}  // namespace interface
