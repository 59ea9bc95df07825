// A texture whose pixels are written by code, such as the glyphs of a font.
#pragma once

#include <cstdint>

#include "engine/scene/rendering/Texture.h"

namespace engine {

class PixelTexture final : public Texture {
 public:
  enum class Format : uint8_t {
    Alpha,  // one byte per pixel: the opacity of a white pixel
    Rgba,
  };
  static void Describe(TypeBuilder<PixelTexture>& type);
  // Makes a texture of transparent pixels.
  static std::unique_ptr<PixelTexture> Make(int32_t width, int32_t height, Format format);

  Format GetFormat() const { return format_; }
  // Rows from the top.
  std::span<const uint8_t> GetPixels() const { return pixels_; }
  // Pixels to write into. Painters then upload the whole texture again.
  std::span<uint8_t> ChangePixels() {
    ++version_;
    return pixels_;
  }
  // Changes the size and clears all pixels.
  void Resize(int32_t newWidth, int32_t newHeight);
  uint32_t GetVersion() const { return version_; }

 private:
  Format format_ = Format::Rgba;
  std::vector<uint8_t> pixels_;
  uint32_t version_ = 0;
};

}  // namespace engine
