// The navigation mesh of the current battle scene. Main thread only.
#pragma once

#include <memory>

#include "navigation/TriangleNavMesh.h"

namespace navigation {

class NavMeshManager {
 public:
  // Replaces the mesh. A text that describes none throws and leaves the earlier one in place.
  static void DoInit(std::string_view data);
  static void Clear() { mesh_.reset(); }

  // Empty when there is no way, or no mesh.
  static TrianglePointPath::Pointer FindPath(const LVector3& fromPoint, const LVector3& toPoint);
  // Null when there is none.
  static const Triangle* GetTriangle(int32_t id);
  // See BspTree; -1 without a mesh.
  static int32_t GetClosetNode(const LVector3& postion, LVector3& clampedPosition, LFloat& dis);

 private:
  static inline std::unique_ptr<TriangleNavMesh> mesh_;
};

}  // namespace navigation
