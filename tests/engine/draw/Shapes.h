// Shaders and meshes to draw with, for tests and benchmarks.
#pragma once

#include <filesystem>

#include "engine/draw/Painter.h"
#include "engine/draw/SurfacelessContext.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/rendering/ShaderFile.h"

namespace engine::draw {

// Relative to the working directory, so tests have to start in the folder that contains "sample".
inline constexpr const char* kShaderFolder = "sample/Resources/shaders";

// Reads the text once to fill in the name, the queue and the names of the properties, and stores
// the text itself beside them. A faulty text throws here, before any table is applied.
inline ShaderTable::Entry MakeShaderEntry(const std::string& text, const std::string& file) {
  const ShaderFile read = ReadShaderFile(text);
  ShaderTable::Entry entry{read.name, read.renderQueue, {}, text, file};
  for (const auto& property : read.properties) entry.properties.push_back(property.name);
  return entry;
}

// The file name given here is the one that logged faults of the shader begin with.
inline void UseShader(const std::string& text) {
  ShaderTable table;
  table.shaders.push_back(MakeShaderEntry(text, "Test.shader"));
  table.Apply();
}

// Makes the sample's shaders available, and returns their names.
inline std::vector<std::string> UseSampleShaders() {
  ShaderTable table;
  std::vector<std::string> names;
  for (const auto& file : std::filesystem::recursive_directory_iterator(kShaderFolder)) {
    // The walk also yields folders and files of other kinds.
    if (file.path().extension() != ".shader") continue;
    table.shaders.push_back(MakeShaderEntry(ReadShaderText(file.path()), file.path().filename().string()));
    names.push_back(table.shaders.back().name);
  }
  table.Apply();
  return names;
}

// Each of the six faces has four vertices of its own, 24 in all, because a corner shared by three
// faces would need three normals.
inline MeshData MakeBox(Vector3 size) {
  MeshData data;
  data.triangles.resize(1);
  const Vector3 normals[] = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}};
  for (const Vector3 normal : normals) {
    // For the top and bottom an upward vector would be parallel to the normal and the cross
    // product zero, so z takes its place.
    const Vector3 up = normal.y != 0 ? Vector3{0, 0, normal.y} : Vector3{0, 1, 0};
    const Vector3 right = normal.Cross(up);
    const auto first = static_cast<uint32_t>(data.vertices.size());
    for (const Vector2 corner : {Vector2{-1, -1}, {-1, 1}, {1, 1}, {1, -1}}) {
      // For the normal (0, 0, -1), right is (1, 0, 0), and the corner (-1, -1) of a box of size 1
      // lands at (-0.5, -0.5, -0.5).
      data.vertices.push_back((normal + right * corner.x + up * corner.y).Scale(size * 0.5f));
      data.normals.push_back(normal);
      data.uv.push_back({corner.x * 0.5f + 0.5f, corner.y * 0.5f + 0.5f});
    }
    data.triangles[0].insert(data.triangles[0].end(),
                             {first, first + 1, first + 2, first, first + 2, first + 3});
  }
  return data;
}

// Creates the object through its registered type and takes over its ownership. The cast relies on
// the type creating a T.
template <class T>
std::unique_ptr<T> MakeObject() {
  return std::unique_ptr<T>(static_cast<T*>(TypeOf<T>().Create().release()));
}

}  // namespace engine::draw
