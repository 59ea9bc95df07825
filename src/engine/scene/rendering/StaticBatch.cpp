/*
 * Joins meshes by appending their vertex data to one MeshData. Each renderer remembers which run
 * of triangle lists is its own. Positions are copied unchanged, so a part keeps the coordinates of
 * its old mesh.
 */
#include "engine/scene/rendering/StaticBatch.h"

namespace engine {
namespace {

// Appends one kind of vertex data. Vertices of meshes that lack it get the neutral value `none`.
template <class T>
void Append(std::vector<T>& all, const std::vector<T>& more, size_t before, size_t count, T none) {
  if (all.empty() && more.empty()) return;
  // If 3 vertices without colors came before and 4 with colors come now, this adds 3 neutral
  // colors first, and the list ends with 7.
  all.resize(before, none);
  all.insert(all.end(), more.begin(), more.end());
  all.resize(before + count, none);
}

void Append(MeshData& all, const MeshData& more) {
  const size_t before = all.vertices.size(), count = more.vertices.size();
  all.vertices.insert(all.vertices.end(), more.vertices.begin(), more.vertices.end());
  Append(all.normals, more.normals, before, count, {0, 1, 0});
  Append(all.uv, more.uv, before, count, {});
  Append(all.uv2, more.uv2, before, count, {});
  Append(all.colors, more.colors, before, count, {1, 1, 1, 1});
  for (auto list : more.triangles) {
    for (uint32_t& corner : list) corner += static_cast<uint32_t>(before);
    all.triangles.push_back(std::move(list));
  }
}

}  // namespace

std::unique_ptr<Mesh> CombineMeshes(std::span<MeshRenderer* const> renderers) {
  auto combined = std::make_unique<Mesh>();
  MeshData all;
  for (MeshRenderer* const renderer : renderers) {
    const Mesh* const mesh = renderer->sharedMesh.Get();
    if (!mesh) continue;
    const MeshData& data = mesh->GetData();
    // The index of the first list must be taken before Append adds the lists of this mesh.
    renderer->part = {combined.get(), all.triangles.size(), data.triangles.size(), mesh->bounds};
    renderer->sharedMesh = combined.get();
    Append(all, data);
  }
  if (all.vertices.empty()) return nullptr;
  // Must come before SetData, as the vertices are moved away there.
  combined->bounds = Bounds::Around(all.vertices);
  combined->SetData(std::move(all));
  return combined;
}

}  // namespace engine
