// Drawing that components ask for themselves: textures to draw into, full-screen passes, additional
// renderings of a camera. Tests set `current` to a recorder and check the order of the calls.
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
  // Loads and compiles everything that can be drawn, even templates and disabled objects, so that no later
  // frame has to wait for it. May take long, and draws nothing on the screen.
  virtual void Prepare() {}
  // Whether `Prepare` is compiling shaders. Each CameraFilter should then run all passes it may ever use.
  virtual bool IsPreparing() const { return false; }
  // A shader that `Prepare` should compile although no object uses it yet.
  struct Look {
    const Shader* shader;
    int32_t layer;  // layer of the objects that will use the shader
    bool isFlat;    // the shader draws parts of the interface
  };
  // Raised by `Prepare`, to collect shaders that it should compile too.
  static inline Event<std::vector<Look>&> onPrepare;

  // Lends a texture for a part of the frame. Its first content is undefined, as released textures are reused.
  virtual RenderTexture& TakeTemporary(const TargetFormat& format) = 0;
  virtual void ReleaseTemporary(RenderTexture& texture) = 0;

  // Draws `source` over the whole target; a null target is the screen. The material reads `source` as
  // "_MainTex"; without a material it is just copied. Pass -1 runs all passes of the material in order.
  virtual void Copy(Texture* source, RenderTexture* target, Material* material = nullptr,
                    int32_t pass = -1) = 0;

  // Draws at once what the camera sees, even if the camera is disabled.
  virtual void Render(Camera& camera) = 0;
  // Like `Render`, but draws all objects with the shader `replacement`. Each of its passes is for objects
  // whose own shader has certain values for `tag`. Objects without such a pass are left out. Returns false if
  // nothing was in view but objects that only hide others.
  virtual bool RenderWith(Camera& camera, const Shader& replacement, std::string_view tag) = 0;

  // Returns a JPEG file as large as the texture. It has the pixels of `part` at its bottom left; the rest is
  // black.
  virtual std::string MakeJpeg(RenderTexture& source, Rect part) = 0;

  virtual bool SupportsImageEffects() const = 0;
  // Whether `shader` can draw full-screen passes.
  virtual bool Supports(const Shader& shader) = 0;
};

}  // namespace engine
