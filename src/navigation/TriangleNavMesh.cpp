/*
 * Answers a route request in stages: both ends are put on the mesh, the triangles between them are
 * searched, and the result becomes a list of points. The public overloads split this work, and the
 * first reuses navMeshGraphPath_ for each request.
 */
#include "navigation/TriangleNavMesh.h"

namespace navigation {

TriangleNavMesh::TriangleNavMesh(std::string_view navMeshStr)
    : graph_(NavMeshData::Read(navMeshStr)), pathFinder_(graph_) {}

bool TriangleNavMesh::FindPath(const LVector3& fromPoint, const LVector3& toPoint,
                               TrianglePointPath& navMeshPointPath) {
  navMeshPointPath.Clear();
  // Copies, because the other overload moves its arguments.
  LVector3 from = fromPoint, to = toPoint;
  if (!FindPath(from, to, navMeshGraphPath_)) return false;
  navMeshPointPath.CalculateForGraphPath(navMeshGraphPath_);
  return true;
}

bool TriangleNavMesh::FindPath(LVector3& fromPoint, LVector3& toPoint, TriangleGraphPath& path) {
  path.Clear();
  const Triangle* const start = Locate(fromPoint);
  const Triangle* const end = start ? Locate(toPoint) : nullptr;
  // On failure the points may have moved already, since Locate changes them before the search.
  if (!end || !pathFinder_.SearchPath(start, end, path)) return false;
  path.start = fromPoint;
  path.end = toPoint;
  path.startTri = start;
  return true;
}

const Triangle* TriangleNavMesh::Locate(LVector3& point) const {
  LVector3 clamped;
  LFloat distance;
  const Triangle* const triangle = graph_.GetTriangle(graph_.bspTree.GetClosetNode(point, clamped, distance));
  if (triangle) point = clamped;
  return triangle;
}

}  // namespace navigation
