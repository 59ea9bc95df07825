// Copies of meshes on the graphics card, each made when it is first drawn and dropped when its mesh is
// destroyed.
#pragma once

#include <GLES3/gl3.h>

#include <unordered_map>

#include "engine/scene/rendering/Mesh.h"

namespace engine::draw {

// Locations of the vertex attributes in shaders.
enum Attribute : GLuint { kPosition, kPlace, kColor, kNormal, kLightmapPlace, kBones, kWeights };

struct GpuMesh {
  struct Part {
    GLsizei count;
    size_t offset;  // start of the part in the index buffer, in bytes
  };
  GLuint layout = 0;
  std::vector<Part> parts;  // one for each material
  GLenum indexType = GL_UNSIGNED_SHORT;
  bool hasLightmapPlaces = false;
  bool hasBones = false;
};

class GpuMeshes {
 public:
  const GpuMesh& Get(const Mesh& mesh);
  void Sweep();
  void Clear();
  // For a lost context, whose objects are gone: like Clear, but deletes nothing on the graphics card.
  void Forget() { copies_.clear(); }
  size_t Size() const { return copies_.size(); }

 private:
  struct Copy {
    Ref<Mesh> source;
    uint32_t version = 0;
    GLuint vertices = 0;
    GLuint indices = 0;
    GpuMesh mesh;
  };
  static void Make(const MeshData& data, Copy& copy);
  static void Free(const Copy& copy);
  std::unordered_map<int32_t, Copy> copies_;
};

}  // namespace engine::draw
