// Poses of the bones of skinned meshes in this frame, as the graphics card takes them. All cameras share
// them.
#pragma once

#include <GLES3/gl3.h>

#include "engine/scene/rendering/Renderer.h"

namespace engine::draw {

// Whether the matrix mirrors, which turns triangles inside out.
inline bool IsMirrored(const Matrix& m) {
  return m.x.Cross(m.y).Dot(m.z) < 0;
}

class Skins {
 public:
  void BeginFrame() {
    places_.clear();
    rows_.clear();
    loaded_ = 0;
  }
  struct Skin {
    size_t place = 0;  // row of the buffer at which the skin's poses begin; for Bind
    bool mirrored = false;
  };
  // Returns the renderer's skin. The first call in a frame reads the poses of the renderer's bones.
  Skin Place(const SkinnedMeshRenderer& renderer, const Mesh& mesh);
  // Sends the poses to the graphics card. Call it between the last Place and the first Bind.
  void Load();
  void Bind(size_t place) const;
  void Clear() {
    glDeleteBuffers(1, &buffer_);
    Forget();
  }
  // For a lost context, whose objects are gone: like Clear, but deletes nothing on the graphics card.
  void Forget() { buffer_ = 0, loaded_ = 0; }

 private:
  std::vector<std::pair<const SkinnedMeshRenderer*, Skin>> places_;
  std::vector<Vector4> rows_;
  std::vector<Matrix> poses_;
  size_t loaded_ = 0;
  GLuint buffer_ = 0;
};

}  // namespace engine::draw
