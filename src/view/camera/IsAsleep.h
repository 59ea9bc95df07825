// Returns whether the camera on the same object is disabled. The main camera is, for example, while another
// camera shows a monster's entrance or the victory.
#pragma once

#include "engine/SceneObject.h"
#include "engine/scene/rendering/Camera.h"

namespace battle {

inline bool IsAsleep(const engine::Component& part) {
  const auto* const camera = part.GetComponent<engine::Camera>();
  return camera && !camera->IsActiveAndEnabled();
}

}  // namespace battle
