// A scene's navigation mesh as stored in its text: a list of corners, and triangles that refer to it.
#pragma once

#include <string_view>
#include <vector>

#include "core/FixedPointFields.h"
#include "engine/TypeBuilder.h"
#include "navigation/Geometry.h"

namespace navigation {

struct PathVertex {
  static void Describe(engine::TypeBuilder<PathVertex>& type);
  operator LVector3() const { return {_x, _y, _z}; }

  LFloat _x, _y, _z;
};

struct NavMeshData {
  static void Describe(engine::TypeBuilder<NavMeshData>& type);
  // Throws if the text is malformed or its triangles are invalid.
  static NavMeshData Read(std::string_view text);

  // Largest length of `pathTriangles`, which has three entries for each triangle.
  static constexpr size_t kMaxPathTriangles = 32766;

  LFloat agentRadius = LFloat::half;
  // Three corners for each triangle, clockwise if x points right and z up. A counterclockwise triangle
  // contains no point.
  std::vector<int32_t> pathTriangles;
  std::vector<PathVertex> pathVertices;
  LFloat startX, startZ, endX, endZ;
  int32_t mapID = 0;
  LFloat width, height;

 private:
  void Check() const;
  void MergeVertices();
};
using TriangleData = NavMeshData;

}  // namespace navigation
