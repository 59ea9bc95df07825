// Pictures for materials: from the content, or drawn by a camera.
#pragma once

#include "engine/TextAsset.h"

namespace engine {

class Texture : public Object {
 public:
  enum class Filter : int32_t { Point, Bilinear, Trilinear };
  enum class Wrap : int32_t { Repeat, Clamp };

  static void Describe(TypeBuilder<Texture>& type);

  std::string name;
  int32_t width = 0;
  int32_t height = 0;
  Filter filterMode = Filter::Bilinear;
  Wrap wrapMode = Wrap::Repeat;
  Ref<TextAsset> image;  // a PNG or JPEG file
};
void DescribeType(TypeBuilder<Texture::Filter>& type);
void DescribeType(TypeBuilder<Texture::Wrap>& type);

class RenderTexture final : public Texture {
 public:
  static void Describe(TypeBuilder<RenderTexture>& type);

  int32_t depthBits = 0;
  int32_t antiAliasing = 1;  // samples per pixel
  bool hdr = false;
};

}  // namespace engine
