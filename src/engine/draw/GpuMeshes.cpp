/*
 * Turns each mesh into one interleaved vertex buffer and one index buffer, tied together by a
 * vertex array. Drawing code asks Get, which looks the copy up by the mesh's instance ID and has
 * Make build it if there is none or the mesh's version has changed. The map of copies holds plain
 * OpenGL names, so an entry's objects are deleted before the entry is erased, except after a lost
 * context.
 */
#include "engine/draw/GpuMeshes.h"

#include <cstring>

namespace engine::draw {
namespace {

// Red goes into the lowest byte, which comes first in memory on little-endian devices, as the
// colour attribute expects. Adding 0.5 rounds: a part of 0.5 becomes 128.
uint32_t PackColor(Color color) {
  const auto byte = [](float part) { return static_cast<uint32_t>(Clamp01(part) * 255 + 0.5f); };
  return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

// Copies one attribute of all vertices into `bytes`, where each vertex has `stride` bytes for all its
// attributes.
template <class T>
void AddAttribute(const std::vector<T>& list, std::vector<std::byte>& bytes, size_t stride, size_t& offset) {
  // `bytes` has room for one entry per vertex, so a list must not be longer than the vertices.
  // After a shorter one, the remaining vertices keep zeros.
  for (size_t i = 0; i < list.size(); ++i) std::memcpy(&bytes[i * stride + offset], &list[i], sizeof(T));
  offset += list.empty() ? 0 : sizeof(T);
}

const void* AtOffset(size_t offset) {
  return reinterpret_cast<const void*>(offset);  // NOLINT: GL takes the offset as a pointer
}

struct PackedInfluence {
  std::array<uint16_t, 4> bones;
  std::array<uint16_t, 4> weights;
};

// Joins the indices of all parts in order and loads them into the bound element buffer, so Make
// binds that first.
template <class Index>
void LoadIndices(const MeshData& data) {
  std::vector<Index> all;
  for (const auto& list : data.triangles) all.insert(all.end(), list.begin(), list.end());
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(all.size() * sizeof(Index)), all.data(),
               GL_STATIC_DRAW);
}

}  // namespace

const GpuMesh& GpuMeshes::Get(const Mesh& mesh) {
  Copy& copy = copies_[mesh.GetInstanceID()];
  if (copy.mesh.layout == 0 || copy.version != mesh.GetVersion()) {
    // Does nothing for a new entry. The reset that follows is needed too, as Make appends to the
    // list of parts.
    Free(copy);
    copy = {};
    copy.source = const_cast<Mesh*>(&mesh);
    copy.version = mesh.GetVersion();
    Make(mesh.GetData(), copy);
  }
  return copy.mesh;
}

void GpuMeshes::Make(const MeshData& data, Copy& copy) {
  std::vector<uint32_t> colors(data.colors.size());
  for (size_t i = 0; i < colors.size(); ++i) colors[i] = PackColor(data.colors[i]);
  std::vector<PackedInfluence> influences(data.influences.size());
  for (size_t i = 0; i < influences.size(); ++i) {
    influences[i].bones = data.influences[i].bones;
    for (size_t k = 0; k < 4; ++k)
      influences[i].weights[k] = static_cast<uint16_t>(Clamp01(data.influences[i].weights[k]) * 65535 + 0.5f);
  }

  const auto size = [](const auto& list) { return list.empty() ? 0 : sizeof(list[0]); };
  const size_t stride = size(data.vertices) + size(data.normals) + size(data.uv) + size(data.uv2) +
                        size(colors) + size(influences);
  std::vector<std::byte> bytes(stride * data.vertices.size());

  GpuMesh& mesh = copy.mesh;
  glGenVertexArrays(1, &mesh.layout);
  // The vertex array records the attributes and the index buffer, so it stays bound until both are
  // set.
  glBindVertexArray(mesh.layout);
  glGenBuffers(1, &copy.vertices);
  glBindBuffer(GL_ARRAY_BUFFER, copy.vertices);
  size_t offset = 0;
  const auto add = [&](const auto& list, GLuint attribute, GLint parts, GLenum kind, GLboolean normalized) {
    if (!list.empty()) {
      glEnableVertexAttribArray(attribute);
      glVertexAttribPointer(attribute, parts, kind, normalized, static_cast<GLsizei>(stride),
                            AtOffset(offset));
    }
    AddAttribute(list, bytes, stride, offset);
  };
  add(data.vertices, kPosition, 3, GL_FLOAT, GL_FALSE);
  add(data.normals, kNormal, 3, GL_FLOAT, GL_FALSE);
  add(data.uv, kPlace, 2, GL_FLOAT, GL_FALSE);
  add(data.uv2, kLightmapPlace, 2, GL_FLOAT, GL_FALSE);
  add(colors, kColor, 4, GL_UNSIGNED_BYTE, GL_TRUE);
  if (!influences.empty()) {
    glEnableVertexAttribArray(kBones);
    glVertexAttribIPointer(kBones, 4, GL_UNSIGNED_SHORT, static_cast<GLsizei>(stride), AtOffset(offset));
    glEnableVertexAttribArray(kWeights);
    glVertexAttribPointer(kWeights, 4, GL_UNSIGNED_SHORT, GL_TRUE, static_cast<GLsizei>(stride),
                          AtOffset(offset + offsetof(PackedInfluence, weights)));
    AddAttribute(influences, bytes, stride, offset);
  }
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(bytes.size()), bytes.data(), GL_STATIC_DRAW);

  glGenBuffers(1, &copy.indices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, copy.indices);
  // With 65535 vertices the highest index is 65534, so 16 bits are enough.
  const bool isSmall = data.vertices.size() <= 65535;
  isSmall ? LoadIndices<uint16_t>(data) : LoadIndices<uint32_t>(data);
  mesh.indexType = isSmall ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT;
  size_t first = 0;
  for (const auto& list : data.triangles) {
    // With 16-bit indices, parts of 6 and 12 indices start at bytes 0 and 12.
    mesh.parts.push_back({static_cast<GLsizei>(list.size()), first * (isSmall ? 2 : 4)});
    first += list.size();
  }
  mesh.hasLightmapPlaces = !data.uv2.empty();
  mesh.hasBones = !influences.empty();
  glBindVertexArray(0);
}

void GpuMeshes::Free(const Copy& copy) {
  if (copy.mesh.layout == 0) return;
  glDeleteVertexArrays(1, &copy.mesh.layout);
  glDeleteBuffers(1, &copy.vertices);
  glDeleteBuffers(1, &copy.indices);
}

void GpuMeshes::Clear() {
  for (const auto& [id, copy] : copies_) Free(copy);
  Forget();
}

void GpuMeshes::Sweep() {
  std::erase_if(copies_, [](const auto& entry) {
    if (entry.second.source) return false;
    Free(entry.second);
    return true;
  });
}

}  // namespace engine::draw
