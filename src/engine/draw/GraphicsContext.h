// Where the painter draws: an OpenGL ES 3 context. Its framebuffer 0 is the screen, with depth and stencil.
#pragma once

#include <cstdint>
#include <limits>

#include "engine/base/Geometry.h"

namespace engine::draw {

class GraphicsContext {
 public:
  virtual ~GraphicsContext() = default;

  // Binds the context to this thread. Returns false while there is nothing to draw on, as with a hidden
  // window; the painter then skips the frame.
  virtual bool MakeCurrent() = 0;
  // Shows what was drawn. Afterwards the content of the screen is undefined.
  virtual void Present() = 0;
  // Present size of the screen in pixels.
  virtual Vector2Int GetSize() const = 0;
  // Number of the context, from 1 on. It changes when everything made in the context was lost; the painter
  // then makes all that again.
  virtual uint32_t GetGeneration() const = 0;

  // Largest width and height of a texture, if the driver itself allows no less. Tests set the limit of a
  // phone.
  int32_t textureLimit = std::numeric_limits<int32_t>::max();
};

}  // namespace engine::draw
