// A navigation mesh with its search data. Searches share this data, so only one may run at a time.
#pragma once

#include "navigation/TrianglePointPath.h"

namespace navigation {

class TriangleNavMesh {
 public:
  // Throws if the text contains no valid mesh.
  explicit TriangleNavMesh(std::string_view navMeshStr);

  // Fills the path. Returns false and an empty path if an end isn't on the mesh or there is no route.
  bool FindPath(const LVector3& fromPoint, const LVector3& toPoint, TrianglePointPath& navMeshPointPath);
  // Finds a path, and moves both points onto the mesh.
  bool FindPath(LVector3& fromPoint, LVector3& toPoint, TriangleGraphPath& path);

  const TriangleGraph& GetGraph() const { return graph_; }

 private:
  const Triangle* Locate(LVector3& point) const;

  TriangleGraph graph_;
  IndexedAStarPathFinder pathFinder_;
  TriangleGraphPath navMeshGraphPath_;
};

}  // namespace navigation
