#include "navigation/Types.h"

#include "navigation/MoveLine.h"
#include "navigation/NavMeshData.h"
#include "navigation/RecastGraphLoader.h"

namespace navigation {

void RegisterTypes() {
  using engine::Registry;
  Registry::Add<MoveLine>();
  Registry::Add<RecastGraphLoader>();
  Registry::Add<PathVertex>();
  Registry::Add<TriangleData>();
}

}  // namespace navigation
