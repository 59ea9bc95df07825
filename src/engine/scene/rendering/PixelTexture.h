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
  // All pixels, to write into. Painters then upload the texture again.
  std::span<uint8_t> ChangePixels() { return ChangeRows(0, height); }
  // All pixels, to write into `count` rows only, beginning with the row `first`. Painters upload only these.
  std::span<uint8_t> ChangeRows(int32_t first, int32_t count);
  // Changes the size and clears all pixels.
  void Resize(int32_t newWidth, int32_t newHeight);
  uint32_t GetVersion() const { return version_; }
  struct Rows {
    int32_t first = 0;
    int32_t count = 0;
  };
  // Returns the part of the texture that has changed since it had this version; all rows for version 0.
  Rows GetRowsSince(uint32_t version) const;

 private:
  Format format_ = Format::Rgba;
  std::vector<uint8_t> pixels_;
  uint32_t version_ = 0;
  std::vector<uint32_t> rowVersions_;  // for each row the version that has changed it last
};

}  // namespace engine
