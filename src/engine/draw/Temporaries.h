// Textures that are lent for part of a frame, and reused when the same format is wanted again.
#pragma once

#include <memory>

#include "engine/scene/rendering/Graphics.h"

namespace engine::draw {

class Temporaries {
 public:
  // Whether `Take` lends textures of this size.
  static bool Allows(int32_t width, int32_t height);
  // Throws if the texture would be too large.
  RenderTexture& Take(const Graphics::TargetFormat& format);
  void Release(RenderTexture& texture);
  // Call it once a frame: frees textures that weren't used for a while.
  void Trim();

 private:
  struct Target {
    std::unique_ptr<RenderTexture> texture;
    bool lent = false;
    int32_t idleFrames = 0;
  };
  std::vector<Target> targets_;
};

}  // namespace engine::draw
