/*
 * Lends render textures from a pool that grows on demand. Take reuses an idle entry whose size,
 * depth bits, HDR flag and anti-aliasing match, and creates one otherwise; Release marks it idle,
 * and Trim frees it after a stretch without use. The pool keeps ownership throughout, so a
 * borrower holds a bare reference and must not use it after Release.
 */
#include "engine/draw/Temporaries.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Format.h"
#include "engine/base/Log.h"

namespace engine::draw {
namespace {

// Most pixels of one texture: more than a screen of 7680 x 4320 has.
constexpr int64_t kMostPixels = 1 << 25;

}  // namespace

bool Temporaries::Allows(int32_t width, int32_t height) {
  // Widening comes before the product: 65536 x 65536 would overflow 32 bits.
  return int64_t{width} * height <= kMostPixels;
}

RenderTexture& Temporaries::Take(const Graphics::TargetFormat& format) {
  const int32_t width = std::max(format.width, 1), height = std::max(format.height, 1);
  if (!Allows(width, height))
    throw std::length_error(Format("A texture of {0} x {1} pixels is too large", width, height));
  auto found = std::ranges::find_if(targets_, [&](const Target& target) {
    const RenderTexture& texture = *target.texture;
    return !target.lent && texture.width == width && texture.height == height &&
           texture.depthBits == format.depthBits && texture.hdr == format.hdr &&
           texture.antiAliasing == format.antiAliasing;
  });
  if (found == targets_.end()) {
    Target made{std::unique_ptr<RenderTexture>(
        static_cast<RenderTexture*>(TypeOf<RenderTexture>().Create().release()))};
    made.texture->width = width;
    made.texture->height = height;
    made.texture->depthBits = format.depthBits;
    made.texture->hdr = format.hdr;
    made.texture->antiAliasing = format.antiAliasing;
    targets_.push_back(std::move(made));
    found = targets_.end() - 1;
  }
  found->lent = true;
  found->idleFrames = 0;
  // Filter and wrap mode are set anew for each loan, so they don't count in the search above.
  found->texture->filterMode = format.filter;
  found->texture->wrapMode = Texture::Wrap::Clamp;
  return *found->texture;
}

void Temporaries::Release(RenderTexture& texture) {
  const auto found =
      std::ranges::find(targets_, &texture, [](const Target& target) { return target.texture.get(); });
  if (found == targets_.end() || !found->lent) {
    Log::Warning("A texture was released that nobody had taken");
    return;
  }
  found->lent = false;
}

void Temporaries::Trim() {
  constexpr int32_t kLongestIdle = 30;
  // Lent entries neither count up nor go. An idle one survives 30 calls and is freed by the 31st.
  std::erase_if(targets_, [](Target& target) { return !target.lent && ++target.idleFrames > kLongestIdle; });
}

}  // namespace engine::draw
