// Whether the camera on the same object is off, such as the main camera while a monster's entrance or the
// victory is shown by another camera.
#pragma once

#include "engine/SceneObject.h"
#include "engine/scene/rendering/Camera.h"

namespace battle {

inline bool IsAsleep(const engine::Component& part) {
  const auto* const camera = part.GetComponent<engine::Camera>();
  return camera && !camera->IsActiveAndEnabled();
}

}  // namespace battle
