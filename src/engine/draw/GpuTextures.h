// Copies of textures on the graphics card, each made when it is first drawn and dropped when its texture is
// destroyed.
#pragma once

#include <GLES3/gl3.h>

#include <unordered_map>

#include "engine/scene/rendering/PixelTexture.h"

namespace engine::draw {

class GpuTextures {
 public:
  // Textures from content files whose width or height is larger are reduced.
  void SetMaxSize(int32_t size) { maxSize_ = size; }
  int32_t GetMaxSize() const { return maxSize_; }

  // Returns the texture's copy on the graphics card. The copy is white when the texture can't be read, which
  // is logged.
  GLuint Get(const Texture& texture);
  // Returns a texture with a single pixel of the colour `color`.
  GLuint GetPlain(Vector4 color);
  // Binds the texture as render target, with a depth buffer if `depth` is set or it has one already.
  void BindTarget(const RenderTexture& texture, bool depth);
  // Binds the texture as render target, and tells the graphics card that it needn't keep the depth.
  void DropDepth(const RenderTexture& texture);
  // For antialiasing: binds a second target that has depth and several samples per pixel. `Resolve` copies
  // the given part of that target into the texture, and leaves the texture bound.
  void BindSamples(const RenderTexture& texture);
  void Resolve(const RenderTexture& texture, int32_t x, int32_t y, int32_t width, int32_t height);
  // Copies a part of `source`, or of the screen if that is null, into the bottom left of `texture`.
  void CopyFrom(const RenderTexture* source, int32_t x, int32_t y, int32_t width, int32_t height,
                const RenderTexture& texture);
  // Copies the whole texture into a part of the bound target. Returns false when the formats don't allow it.
  bool CopyToTarget(const RenderTexture& texture, int32_t x, int32_t y, int32_t width, int32_t height);

  // Frees the graphics card's copies of destroyed textures.
  void Sweep();
  void Clear();
  // For a lost context, whose objects are gone: like Clear, but deletes nothing on the graphics card.
  void Forget();
  size_t Size() const { return copies_.size(); }

 private:
  struct Samples {
    int32_t count = 0;
    GLuint framebuffer = 0;
    GLuint color = 0;
    GLuint depth = 0;
  };
  struct Copy {
    Ref<Texture> source;
    const PixelTexture* pixels = nullptr;
    const RenderTexture* target = nullptr;
    GLuint texture = 0;
    GLuint framebuffer = 0;
    GLuint depth = 0;
    Samples samples;
    int32_t width = 0;
    int32_t height = 0;
    bool hdr = false;
    uint32_t version = 0;
    int32_t sampling = -1;  // filter and wrap mode last set on the graphics card
  };
  Copy& Find(const Texture& texture);
  void Make(const Texture& texture, Copy& copy);
  void LoadImage(const Texture& texture, Copy& copy);
  void MakeTarget(const RenderTexture& texture, Copy& copy);
  static void LoadPixels(const PixelTexture& texture, Copy& copy);
  static void SetSampling(const Texture& texture, Copy& copy);
  static void Free(const Copy& copy);
  static void Free(Samples& samples);

  std::unordered_map<int32_t, Copy> copies_;
  std::vector<std::pair<Vector4, GLuint>> plain_;
  int32_t maxSize_ = 0;
};

}  // namespace engine::draw
