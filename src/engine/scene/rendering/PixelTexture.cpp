#include "engine/scene/rendering/PixelTexture.h"

namespace engine {

void PixelTexture::Describe(TypeBuilder<PixelTexture>& type) {
  type.In("Engine").Base<Texture>();
}

std::unique_ptr<PixelTexture> PixelTexture::Make(int32_t width, int32_t height, Format format) {
  auto made = std::make_unique<PixelTexture>();
  made->format_ = format;
  made->Resize(width, height);
  return made;
}

void PixelTexture::Resize(int32_t newWidth, int32_t newHeight) {
  width = newWidth;
  height = newHeight;
  const size_t size = format_ == Format::Alpha ? 1 : 4;
  pixels_.assign(static_cast<size_t>(width) * static_cast<size_t>(height) * size, 0);
  ++version_;
}

}  // namespace engine
