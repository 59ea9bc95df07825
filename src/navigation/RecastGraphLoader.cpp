/*
 * Hands the mesh text of a starting scene to NavMeshManager, and clears it again only if no other
 * loader has taken over since.
 */
#include "navigation/RecastGraphLoader.h"

#include "navigation/NavMeshManager.h"

namespace navigation {

void RecastGraphLoader::Describe(engine::TypeBuilder<RecastGraphLoader>& type) {
  type.Base<Component>();
  type.Fields<&RecastGraphLoader::recastNavMesh2>().InertFields<&RecastGraphLoader::recastNavMesh>();
}

void RecastGraphLoader::OnStarted() {
  NavMeshManager::DoInit(recastNavMesh2->GetText());
  // Set last, so an exception from DoInit leaves the previous loader current.
  current_ = this;
}

void RecastGraphLoader::OnDestroyed() {
  // The next scene may have loaded its mesh already.
  if (current_ != this) return;
  NavMeshManager::Clear();
  current_ = nullptr;
}

}  // namespace navigation
