#include "navigation/Types.h"

#include "navigation/MoveLine.h"
#include "navigation/RecastGraphLoader.h"

namespace navigation {

void RegisterTypes() {
  using engine::Registry;
  Registry::Add<MoveLine>();
  Registry::Add<RecastGraphLoader>();
}

}  // namespace navigation
