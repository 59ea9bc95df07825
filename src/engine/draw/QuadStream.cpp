/*
 * Sends rectangles to the graphics card and draws ranges of them as indexed triangles. Load makes
 * the GL objects at the first non-empty call, replaces all corners of the Load before, and extends
 * the indices when there are too few. Draw takes both buffers from the bound layout, so Load has
 * to come first.
 */
#include "engine/draw/QuadStream.h"

#include <algorithm>
#include <cstddef>

#include "engine/draw/GpuMeshes.h"

namespace engine::draw {

using Corner = QuadBatch::Corner;

void QuadStream::Make() {
  glGenVertexArrays(1, &layout_);
  glGenBuffers(1, &vertices_);
  glGenBuffers(1, &indices_);
  glBindVertexArray(layout_);
  glBindBuffer(GL_ARRAY_BUFFER, vertices_);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
  const auto add = [](GLuint attribute, GLint parts, GLenum kind, GLboolean normalized, size_t offset) {
    glEnableVertexAttribArray(attribute);
    glVertexAttribPointer(attribute, parts, kind, normalized, sizeof(Corner),
                          reinterpret_cast<const void*>(offset));
  };
  add(kPosition, 3, GL_FLOAT, GL_FALSE, offsetof(Corner, position));
  add(kPlace, 2, GL_FLOAT, GL_FALSE, offsetof(Corner, uv));
  add(kColor, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Corner, color));
}

void QuadStream::Load(std::span<const Corner> corners) {
  if (corners.empty()) return;
  if (layout_ == 0) Make();
  // The binding of the index buffer belongs to the layout, so this also selects the buffer that
  // LoadIndices fills.
  glBindVertexArray(layout_);
  glBindBuffer(GL_ARRAY_BUFFER, vertices_);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size_bytes()), corners.data(),
               GL_STREAM_DRAW);
  // Half the corner count is twice the rectangles needed: 20000 corners are 5000 rectangles and
  // get indices for 10000, so slow growth seldom refills the buffer.
  if (corners.size() / 4 > indexed_) LoadIndices(std::max<size_t>(corners.size() / 2, 4096));
}

void QuadStream::LoadIndices(size_t quads) {
  std::vector<uint32_t> indices;
  indices.reserve(quads * 6);
  for (uint32_t i = 0; i < quads * 4; i += 4)
    indices.insert(indices.end(), {i, i + 1, i + 2, i, i + 2, i + 3});
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(uint32_t)),
               indices.data(), GL_STATIC_DRAW);
  indexed_ = quads;
}

void QuadStream::Clear() {
  glDeleteVertexArrays(1, &layout_);
  glDeleteBuffers(1, &vertices_);
  glDeleteBuffers(1, &indices_);
  Forget();
}

void QuadStream::Draw(size_t first, size_t count) {
  glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count * 6), GL_UNSIGNED_INT,
                 // NOLINT: GL's offset type
                 reinterpret_cast<const void*>(first * 6 * sizeof(uint32_t)));
}

}  // namespace engine::draw
