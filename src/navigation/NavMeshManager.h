// The navigation mesh of the current battle scene. Main thread only.
#pragma once

#include <memory>

#include "navigation/TriangleNavMesh.h"

namespace navigation {

class NavMeshManager {
 public:
  // Replaces the mesh. If the text is invalid this throws and keeps the old mesh.
  static void DoInit(std::string_view data);
  static void Clear() { mesh_.reset(); }

  // An empty path without a route or mesh.
  static TrianglePointPath::Pointer FindPath(const LVector3& fromPoint, const LVector3& toPoint);
  // Null without such a triangle.
  static const Triangle* GetTriangle(int32_t id);
  // Like BspTree::GetClosetNode, but returns -1 without a mesh.
  static int32_t GetClosetNode(const LVector3& position, LVector3& clampedPosition, LFloat& dis);

 private:
  static inline std::unique_ptr<TriangleNavMesh> mesh_;
};

}  // namespace navigation
