// The textures of the stage as the graphics card holds them, each made when it is first drawn and dropped
// when its object is gone.
#pragma once

#include <GLES3/gl3.h>

#include <unordered_map>

#include "engine/stage/rendering/PixelTexture.h"

namespace engine::draw {

class GpuTextures {
 public:
  // White when it can't be read, which is logged.
  GLuint Get(const Texture& texture);
  // A single pixel of that colour.
  GLuint GetPlain(Vector4 color);
  // Ready to be drawn into, with depth where it is asked for or was there before.
  void BindTarget(const RenderTexture& texture, bool depth);
  // The same with depth and as many samples a pixel as the texture wants. What is drawn, in this part of it,
  // is there after Resolve, which leaves the texture bound.
  void BindSamples(const RenderTexture& texture);
  void Resolve(const RenderTexture& texture, int32_t x, int32_t y, int32_t width, int32_t height);
  // Into a part of the bound target; false where that isn't possible.
  bool CopyToTarget(const RenderTexture& texture, int32_t x, int32_t y, int32_t width, int32_t height);

  // Drops what nobody can use any more.
  void Sweep();
  void Clear();
  // As Clear, after the context was lost.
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
    int32_t sampling = -1;  // as it was set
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
};

}  // namespace engine::draw
