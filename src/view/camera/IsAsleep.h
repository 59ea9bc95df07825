// Whether the camera beside a component is switched off, as the battle's is while an entrance or a victory
// has its own.
#pragma once

#include "engine/SceneObject.h"
#include "engine/stage/rendering/Camera.h"

namespace battle {

inline bool IsAsleep(const engine::Component& part) {
  const auto* const camera = part.GetComponent<engine::Camera>();
  return camera && !camera->IsActiveAndEnabled();
}

}  // namespace battle
