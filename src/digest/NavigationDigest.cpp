/*
 * Builds random meshes and hashes what queries on them return: the closest triangle, a path
 * between two points, and the positions of a walker pushed about along it. Meshes and queries draw
 * from one sequence, and empty paths skip the walker's draws, so a change in one path also shifts
 * later operands.
 */
#include "core/Logging.h"
#include "digest/Groups.h"
#include "navigation/PathInterpolator.h"
#include "navigation/TriangleNavMesh.h"

namespace digest {
namespace {

using engine::Json;
using namespace navigation;

// Text of a mesh: uneven ground in square cells of two triangles, with a quarter of them missing.
std::string MakeMeshText(Operands& operands) {
  constexpr int32_t kWidth = 30;
  Json vertices = Json::Array(), triangles = Json::Array();
  for (int32_t i = 0; i < kWidth * kWidth; ++i) {
    // The grid spacing is 30000 raw. Vertex 31 is in column 1 of row 1, so its x and z are 30000
    // plus the offset.
    const LVector3 offset = operands.Vector3(true) * LFloat::EN2;
    const Json x = offset.x.RawValue() + i % kWidth * 30000, z = offset.z.RawValue() + i / kWidth * 30000;
    vertices.Elements().Add(Json::Object({{"_x", x}, {"_y", offset.y.RawValue()}, {"_z", z}}));
    // The last column and row start no cell, as its corners would lie outside the grid.
    if (i % kWidth == kWidth - 1 || i / kWidth == kWidth - 1 || operands.Index(4) == 0) continue;
    // Vertex 0 gives the triangles 0, 30, 31 and 0, 31, 1, which share a diagonal and have the
    // same winding.
    for (const int32_t step : {0, kWidth, kWidth + 1, 0, kWidth + 1, 1}) triangles.Elements().Add(i + step);
  }
  return Json::Object({{"pathVertices", vertices}, {"pathTriangles", triangles}}).Write();
}

}  // namespace

void DigestNavigation(Digest& digest) {
  Operands operands(9);
  Lockstep::Logging::Logger::LogSeverityLevel = 0;
  for (int32_t i = 0; i < 5; ++i) {
    TriangleNavMesh mesh(MakeMeshText(operands));
    TrianglePointPath path;
    for (int32_t query = 0; query < 2000; ++query) {
      const LVector3 from = operands.Vector3(query % 10 != 0), to = operands.Vector3(true);
      LVector3 place;
      LFloat distance;
      const int32_t triangle = mesh.GetGraph().bspTree.GetClosetNode(from, place, distance);
      digest.Add(triangle, place, distance, mesh.FindPath(from, to, path));
      for (const LVector3& point : path.getVectors()) digest.Add(point);
      if (path.getSize() == 0) continue;
      PathInterpolator walk;
      walk.SetPath(path.getVectors());
      for (int32_t step = 0; step < 10; ++step) {
        const LVector3 near = walk.position() + operands.Vector3(true) * LFloat::EN2;
        walk.MoveToLocallyClosestPoint(near);
        walk.MoveToCircleIntersection2D(near, LFloat::two);
        digest.Add(walk.position(), walk.remainingDistance());
      }
    }
  }
}

}  // namespace digest
