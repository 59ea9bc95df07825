// Rectangles generated for each camera: widgets, particles, lines. All of them share one buffer.
#pragma once

#include <GLES3/gl3.h>

#include "engine/scene/rendering/QuadBatch.h"

namespace engine::draw {

class QuadStream {
 public:
  void Load(std::span<const QuadBatch::Corner> corners);
  GLuint GetLayout() const { return layout_; }
  // Draws `count` rectangles, beginning with the one at the index `first`. The layout must be bound.
  static void Draw(size_t first, size_t count);
  void Clear();
  // For a lost context, whose objects are gone: like Clear, but deletes nothing on the graphics card.
  void Forget() { *this = {}; }

 private:
  void Make();
  void LoadIndices(size_t quads);
  GLuint layout_ = 0;
  GLuint vertices_ = 0;
  GLuint indices_ = 0;
  size_t indexed_ = 0;
};

}  // namespace engine::draw
