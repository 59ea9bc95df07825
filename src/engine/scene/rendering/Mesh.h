// A triangle mesh. Its bounds are a plain field; `GetData` decodes the vertices on first use.
#pragma once

#include <memory>

#include "engine/TextAsset.h"
#include "engine/scene/rendering/Bounds.h"

namespace engine {

// Each list with values for vertices is empty or as long as `vertices`.
struct MeshData {
  // Up to four bones that pull a vertex; the weights add up to 1.
  struct Influence {
    std::array<uint16_t, 4> bones{};
    std::array<float, 4> weights{};
  };
  std::vector<Vector3> vertices{};
  std::vector<Vector3> normals{};
  std::vector<Vector2> uv{};
  std::vector<Vector2> uv2{};  // positions in the lightmap
  std::vector<Color> colors{};
  std::vector<Influence> influences{};
  std::vector<std::vector<uint32_t>> triangles{};  // a list for each material, clockwise as seen from outside
  std::vector<Matrix> bindPoses{};                 // for each bone: from mesh space to bone space at rest

  // Throws when the lists don't fit together.
  void Check() const;
};

// Convert meshes to and from the bytes that packed content holds. Reading damaged bytes throws.
std::string WriteMesh(const MeshData& data);
MeshData ReadMesh(std::string_view bytes);

class Mesh final : public Object {
 public:
  static void Describe(TypeBuilder<Mesh>& type);

  std::string name;
  Bounds bounds;
  Ref<TextAsset> data;

  // Decodes the data at the first call. Damaged data is logged and gives an empty mesh.
  const MeshData& GetData() const;
  // Sets the data of a mesh that is made by code. Throws when the lists don't fit together.
  void SetData(MeshData made);
  // A number that changes with each SetData.
  uint32_t GetVersion() const { return version_; }

 private:
  mutable std::unique_ptr<MeshData> points_;
  uint32_t version_ = 0;
};

}  // namespace engine
