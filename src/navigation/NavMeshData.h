// A scene's navigation mesh as its text has it: triangles on a list of corners.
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
  // Throws when the text is broken or its triangles are no sound list.
  static NavMeshData Read(std::string_view text);

  // Each triangle is counted by its first corner's place in a list of this length at most.
  static constexpr size_t kMaxPathTriangles = 32766;

  LFloat agentRadius = LFloat::half;
  // Three corners each, clockwise when x points right and z up. One wound the other way contains no point.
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
