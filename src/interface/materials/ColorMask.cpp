/*
 * Writes the window's values and the covering picture to the shader at each drawing, so changed
 * fields show without enabling the mask again.
 */
#include "interface/materials/ColorMask.h"

namespace interface {

void ColorMask::Describe(engine::TypeBuilder<ColorMask>& type) {
  type.Base<PictureMask>();
  type.Fields<&ColorMask::imageMask>();
  DescribeFields(type);
}

void ColorMask::Prepare(engine::Material& material) {
  if (imageMask) material.SetTexture("_ImageMask", imageMask.Get());
}

void ColorMask::UpdateMaterial(engine::Material& material) {
  WriteTo(material, imageMask.Get(), "_ImageMask");
  material.SetFloat("_IsGray", isGray_);
}

}  // namespace interface
