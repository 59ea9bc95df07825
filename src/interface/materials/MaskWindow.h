// The part of a picture that a mask leaves in view, in parts of the picture.
#pragma once

#include "engine/stage/rendering/Material.h"

namespace interface {

struct MaskWindow {
  // As fields of the component that has one.
  template <class T>
  static void DescribeFields(engine::TypeBuilder<T>& type) {
    type.template Fields<&T::uvPosX, &T::uvPosY, &T::colorMask, &T::imageMode, &T::circleMode, &T::radius,
                         &T::rectMode, &T::rectX, &T::rectY>();
  }
  void WriteTo(engine::Material& material, engine::Texture* image, const char* imageName) const;

  float uvPosX = 0.5f;  // the middle of the window
  float uvPosY = 0.5f;
  engine::Color colorMask{0, 0, 0, 0};  // outside
  bool imageMode = false;
  bool circleMode = false;
  float radius = 0.5f;
  bool rectMode = false;
  float rectX = 0.5f;  // half sizes
  float rectY = 0.5f;
};

}  // namespace interface
