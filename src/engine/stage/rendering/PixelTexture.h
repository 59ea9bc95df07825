// A picture that code paints, such as the letters that a page shows.
#pragma once

#include <cstdint>

#include "engine/stage/rendering/Texture.h"

namespace engine {

class PixelTexture final : public Texture {
 public:
  enum class Format : uint8_t {
    Alpha,  // a byte a pixel: white, as opaque as it says
    Rgba,
  };
  static void Describe(TypeBuilder<PixelTexture>& type);
  // All clear.
  static std::unique_ptr<PixelTexture> Make(int32_t width, int32_t height, Format format);

  Format GetFormat() const { return format_; }
  // Rows from the top.
  std::span<const uint8_t> GetPixels() const { return pixels_; }
  // To write into; whoever draws it takes all of it anew.
  std::span<uint8_t> ChangePixels() {
    ++version_;
    return pixels_;
  }
  // Clears it. What was there is lost.
  void Resize(int32_t newWidth, int32_t newHeight);
  uint32_t GetVersion() const { return version_; }

 private:
  Format format_ = Format::Rgba;
  std::vector<uint8_t> pixels_;
  uint32_t version_ = 0;
};

}  // namespace engine
