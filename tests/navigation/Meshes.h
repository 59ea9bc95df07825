// Makes navigation meshes as texts: a floor of square cells, each of two triangles. Some cells are walls.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/Json.h"

namespace navigation {

struct Floor {
  int32_t width = 1, depth = 1;
  int32_t cell = 20000;  // raw
  std::function<bool(int32_t x, int32_t z)> isWall = [](int32_t, int32_t) { return false; };
  std::function<int32_t(int32_t x, int32_t z)> height = [](int32_t, int32_t) { return 0; };
};

struct Mesh {
  std::vector<std::array<int64_t, 3>> vertices;
  std::vector<int32_t> triangles;

  std::string ToText() const {
    using engine::Json;
    Json corners = Json::Array(), indices = Json::Array();
    for (const auto& [x, y, z] : vertices) {
      corners.Elements().Add(Json::Object({{"_x", x}, {"_y", y}, {"_z", z}}));
    }
    for (const int32_t index : triangles) indices.Elements().Add(index);
    return Json::Object({{"pathVertices", corners}, {"pathTriangles", indices}}).Write();
  }
};

inline Mesh MakeFloor(const Floor& floor) {
  Mesh mesh;
  for (int32_t z = 0; z <= floor.depth; ++z) {
    for (int32_t x = 0; x <= floor.width; ++x) {
      mesh.vertices.push_back({x * floor.cell, floor.height(x, z), z * floor.cell});
    }
  }
  for (int32_t z = 0; z < floor.depth; ++z) {
    for (int32_t x = 0; x < floor.width; ++x) {
      if (floor.isWall(x, z)) continue;
      const int32_t near = z * (floor.width + 1) + x, far = near + floor.width + 1;
      mesh.triangles.insert(mesh.triangles.end(), {near, far, far + 1, near, far + 1, near + 1});
    }
  }
  return mesh;
}

// Makes a mesh of 5,000 triangles with walls at random places.
inline Mesh MakeTown() {
  Floor floor{60, 60};
  floor.isWall = [walls = 0, left = 3600](int32_t x, int32_t z) mutable {
    // 1,100 of the 3,600 cells, spread by a fixed hash.
    const uint32_t draw =
        (static_cast<uint32_t>(x) * 73856093u ^ static_cast<uint32_t>(z) * 19349663u) * 2654435761u;
    const bool wall = (draw >> 16) % static_cast<uint32_t>(left--) < static_cast<uint32_t>(1100 - walls);
    walls += wall ? 1 : 0;
    return wall;
  };
  return MakeFloor(floor);
}

}  // namespace navigation
