/*
 * Keeps pixels with a version for each row, so that a painter can ask which rows changed since the
 * version it saw last.
 */
#include "engine/scene/rendering/PixelTexture.h"

#include <algorithm>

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
  // The version goes on rising instead of starting again, so all rows count as changed for every
  // earlier version.
  rowVersions_.assign(static_cast<size_t>(height), ++version_);
}

std::span<uint8_t> PixelTexture::ChangeRows(int32_t first, int32_t count) {
  // The rows must lie within the texture; nothing checks it here.
  std::fill_n(rowVersions_.begin() + first, count, ++version_);
  return pixels_;
}

PixelTexture::Rows PixelTexture::GetRowsSince(uint32_t version) const {
  const auto isNew = [&](uint32_t changed) { return changed > version; };
  const auto first = std::ranges::find_if(rowVersions_, isNew);
  // Searching from the back gives the end of the last changed row. Changes in rows 2 and 7 give
  // first 2 and count 6, including the unchanged rows between.
  const auto last = std::find_if(rowVersions_.rbegin(), rowVersions_.rend(), isNew).base();
  if (first == rowVersions_.end()) return {};
  return {static_cast<int32_t>(first - rowVersions_.begin()), static_cast<int32_t>(last - first)};
}

}  // namespace engine
