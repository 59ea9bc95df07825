/*
 * Copies the window's settings into a material under the property names of the mask shaders.
 */
#include "interface/materials/MaskWindow.h"

namespace interface {

void MaskWindow::WriteTo(engine::Material& material, engine::Texture* image, const char* imageName) const {
  material.SetFloat("_UVPosX", uvPosX);
  material.SetFloat("_UVPosY", uvPosY);
  material.SetColor("_MaskColor", colorMask);
  // Without an image `_ImageMode` isn't written either, so the material keeps its earlier value.
  if (image) {
    material.SetFloat("_ImageMode", imageMode);
    material.SetTexture(imageName, image);
  }
  material.SetFloat("_CircleMode", circleMode);
  material.SetFloat("_Radius", radius);
  material.SetFloat("_RectMode", rectMode);
  material.SetFloat("_RectX", rectX);
  material.SetFloat("_RectY", rectY);
}

}  // namespace interface
