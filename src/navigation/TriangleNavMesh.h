// One navigation mesh with all that a search on it needs. Searches share its scratch space, so they must not
// overlap.
#pragma once

#include "navigation/TrianglePointPath.h"

namespace navigation {

class TriangleNavMesh {
 public:
  // Throws when the text describes no sound mesh.
  explicit TriangleNavMesh(std::string_view navMeshStr);

  // Fills the path; false, and an empty path, when an end cannot be located or no way leads there.
  bool FindPath(const LVector3& fromPoint, const LVector3& toPoint, TrianglePointPath& navMeshPointPath);
  // Moves both points onto the mesh.
  bool FindPath(LVector3& fromPoint, LVector3& toPoint, TriangleGraphPath& path);

  const TriangleGraph& GetGraph() const { return graph_; }

 private:
  const Triangle* Locate(LVector3& point) const;

  TriangleGraph graph_;
  IndexedAStarPathFinder pathFinder_;
  TriangleGraphPath navMeshGraphPath_;
};

}  // namespace navigation
