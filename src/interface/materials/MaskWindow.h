// The window through which a mask shows a picture. Positions and sizes are fractions of the picture's size.
#pragma once

#include "engine/scene/rendering/Material.h"

namespace interface {

struct MaskWindow {
  // Registers these members as fields of the component `T`.
  template <class T>
  static void DescribeFields(engine::TypeBuilder<T>& type) {
    type.template Fields<&T::uvPosX, &T::uvPosY, &T::colorMask, &T::imageMode, &T::circleMode, &T::radius,
                         &T::rectMode, &T::rectX, &T::rectY>();
  }
  void WriteTo(engine::Material& material, engine::Texture* image, const char* imageName) const;

  float uvPosX = 0.5f;  // centre of the window; 0.5 is the middle of the picture
  float uvPosY = 0.5f;
  engine::Color colorMask{0, 0, 0, 0};  // colour outside the window
  bool imageMode = false;
  bool circleMode = false;
  float radius = 0.5f;
  bool rectMode = false;
  float rectX = 0.5f;  // half the width of a rectangular window; `rectY` is half its height
  float rectY = 0.5f;
};

}  // namespace interface
