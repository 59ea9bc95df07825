// Drawing that components request themselves: textures to draw into, full-screen passes, extra renderings of
// a camera. Tests put a recorder here and check the order of the calls.
#pragma once

#include <vector>

#include "engine/base/Delegate.h"
#include "engine/scene/rendering/Camera.h"
#include "engine/scene/rendering/Material.h"

namespace engine {

class Graphics {
 public:
  // Null without a painter.
  static inline Graphics* current = nullptr;

  struct TargetFormat {
    int32_t width = 0;
    int32_t height = 0;
    int32_t depthBits = 0;
    bool hdr = false;
    Texture::Filter filter = Texture::Filter::Bilinear;
    int32_t antiAliasing = 1;  // samples per pixel when a camera draws into the texture
  };

  virtual ~Graphics() = default;
  // Loads and compiles everything that exists, also templates and disabled objects, so that nothing delays
  // the frame in which it is first seen. May take long; nothing of it shows.
  virtual void Prepare() {}
  // While true, filters should run all passes that they ever use.
  virtual bool IsPreparing() const { return false; }
  // A shader that no object uses yet.
  struct Look {
    const Shader* shader;
    int32_t layer;  // layer of the objects that will use the shader
    bool isFlat;    // the shader draws parts of the interface
  };
  // Raised by `Prepare`, to collect shaders that it should compile too.
  static inline Event<std::vector<Look>&> onPrepare;

  // Released textures are reused, so the first content is undefined.
  virtual RenderTexture& TakeTemporary(const TargetFormat& format) = 0;
  virtual void ReleaseTemporary(RenderTexture& texture) = 0;

  // Fills the target, or the screen when it is null, with the source. The material reads it as "_MainTex";
  // without one it is a plain copy. Pass -1 runs all passes of the material in order.
  virtual void Copy(Texture* source, RenderTexture* target, Material* material = nullptr,
                    int32_t pass = -1) = 0;

  // Draws what the camera sees now, enabled or not.
  virtual void Render(Camera& camera) = 0;
  // Like `Render`, but with one shader for all objects: each uses the passes made for the value that its own
  // shader has for `tag`. Objects without such a pass are left out.
  virtual void RenderWith(Camera& camera, const Shader& replacement, std::string_view tag) = 0;

  // The pixels of `part`, at the bottom left of a JPEG file as large as the texture; the rest is black.
  virtual std::string MakeJpeg(RenderTexture& source, Rect part) = 0;

  virtual bool SupportsImageEffects() const = 0;
  // Whether `shader` can draw full-screen passes.
  virtual bool Supports(const Shader& shader) = 0;
};

}  // namespace engine
