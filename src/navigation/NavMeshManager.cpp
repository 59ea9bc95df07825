/*
 * Builds the scene's mesh and passes queries on to it; without a mesh, each query returns an empty
 * result.
 */
#include "navigation/NavMeshManager.h"

namespace navigation {
namespace {

constexpr int32_t kPathsAhead = 32;

}  // namespace

void NavMeshManager::DoInit(std::string_view data) {
  mesh_ = std::make_unique<TriangleNavMesh>(data);
  TrianglePointPath::Warmup(kPathsAhead);
}

TrianglePointPath::Pointer NavMeshManager::FindPath(const LVector3& fromPoint, const LVector3& toPoint) {
  auto path = TrianglePointPath::Claim();
  // Cleared before use, so that without a mesh the caller gets an empty path, not null.
  path->Clear();
  if (mesh_) mesh_->FindPath(fromPoint, toPoint, *path);
  return path;
}

const Triangle* NavMeshManager::GetTriangle(int32_t id) {
  return mesh_ ? mesh_->GetGraph().GetTriangle(id) : nullptr;
}

int32_t NavMeshManager::GetClosetNode(const LVector3& position, LVector3& clampedPosition, LFloat& dis) {
  // Without a mesh, `clampedPosition` and `dis` stay unchanged.
  return mesh_ ? mesh_->GetGraph().bspTree.GetClosetNode(position, clampedPosition, dis) : -1;
}

}  // namespace navigation
