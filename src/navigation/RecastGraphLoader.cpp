#include "navigation/RecastGraphLoader.h"

#include "navigation/NavMeshManager.h"

namespace navigation {

void RecastGraphLoader::Describe(engine::TypeBuilder<RecastGraphLoader>& type) {
  type.Name("RecastGraphLoader").Base<Component>();
  type.Field("recastNavMesh", &RecastGraphLoader::recastNavMesh);
  type.Field("recastNavMesh2", &RecastGraphLoader::recastNavMesh2);
}

void RecastGraphLoader::OnStarted() {
  NavMeshManager::DoInit(recastNavMesh2->GetText());
}

}  // namespace navigation
