// Names an object for log texts.
#pragma once

#include <limits>

#include "engine/SceneObject.h"

namespace battle {

// Returns the names of the object and its parents, such as "Room/Camera". The path has at most `names` names.
inline std::string GetScenePath(const engine::SceneObject& object,
                                int32_t names = std::numeric_limits<int32_t>::max()) {
  std::string path = object.GetName();
  const engine::Transform* above = object.GetTransform().GetParent();
  for (; above && --names > 0; above = above->GetParent())
    path = above->GetSceneObject().GetName() + "/" + path;
  return path;
}

}  // namespace battle
