/*
 * Passes four navigation types to the engine's type registration; a new type joins the same list.
 */
#include "navigation/Types.h"

#include "navigation/MoveLine.h"
#include "navigation/NavMeshData.h"
#include "navigation/RecastGraphLoader.h"

namespace navigation {

void RegisterTypes() {
  using engine::Registry;
  engine::AddTypes<MoveLine, RecastGraphLoader, PathVertex, TriangleData>();
}

}  // namespace navigation
