// Where the painter draws: an OpenGL ES 3 context with a screen, which is its framebuffer 0, with depth
// and stencil.
#pragma once

#include <cstdint>

#include "engine/base/Geometry.h"

namespace engine::draw {

class GraphicsContext {
 public:
  virtual ~GraphicsContext() = default;

  // Binds the context to this thread. False while there is nothing to draw on, as with a hidden window; the
  // frame is then left out.
  virtual bool MakeCurrent() = 0;
  // Shows what was drawn. Afterwards the content of the screen is undefined.
  virtual void Present() = 0;
  // Pixels of the screen now.
  virtual Vector2Int GetSize() const = 0;
  // A number that starts at 1 and changes when everything made in the context was lost; the painter then
  // makes it again.
  virtual uint32_t GetGeneration() const = 0;
};

}  // namespace engine::draw
