// What components ask of the painter themselves: pictures to draw into, full-screen passes, an extra look
// through a camera. Tests put a recorder here, as the order of such calls is what can be relied on.
#pragma once

#include <vector>

#include "engine/base/Delegate.h"
#include "engine/stage/rendering/Camera.h"
#include "engine/stage/rendering/Material.h"

namespace engine {

class Graphics {
 public:
  // Null where nothing is drawn.
  static inline Graphics* current = nullptr;

  struct TargetFormat {
    int32_t width = 0;
    int32_t height = 0;
    int32_t depthBits = 0;
    bool hdr = false;
    Texture::Filter filter = Texture::Filter::Bilinear;
    int32_t antiAliasing = 1;  // samples a pixel, for cameras
  };

  virtual ~Graphics() = default;
  // Makes ready for drawing whatever there is, also in templates and switched off: what is first seen later
  // costs no time then. It may take long, and nothing of it shows.
  virtual void Prepare() {}
  // While it does so, filters do all that they ever do.
  virtual bool IsPreparing() const { return false; }
  // A shader that nothing wears yet.
  struct Look {
    const Shader* shader;
    int32_t layer;  // of who will
    bool isFlat;    // a part of the interface
  };
  // Prepare asks for those.
  static inline Event<std::vector<Look>&> onPrepare;

  // Kept for reuse once released; what it holds at first is anybody's guess.
  virtual RenderTexture& TakeTemporary(const TargetFormat& format) = 0;
  virtual void ReleaseTemporary(RenderTexture& texture) = 0;

  // Fills the target, or the screen when it is null, with the source. The material reads it as "_MainTex";
  // without one it is a plain copy. Pass -1 runs all passes of the material in order.
  virtual void Copy(Texture* source, RenderTexture* target, Material* material = nullptr,
                    int32_t pass = -1) = 0;

  // Draws what the camera sees now, enabled or not.
  virtual void Render(Camera& camera) = 0;
  // The same with one shader for all: of its variants that with the value which an object's own shader has
  // for `tag`. Objects without such a variant are left out.
  virtual void RenderWith(Camera& camera, const Shader& replacement, std::string_view tag) = 0;

  // The pixels of `part`, at the bottom left of a JPEG file as large as the texture; the rest is black.
  virtual std::string MakeJpeg(RenderTexture& source, Rect part) = 0;

  virtual bool SupportsImageEffects() const = 0;
  // Whether full-screen passes can be drawn with it.
  virtual bool Supports(const Shader& shader) = 0;
};

}  // namespace engine
