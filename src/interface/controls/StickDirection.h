// Converts a stick's axis to a direction in the world, relative to the main camera.
#pragma once

#include "core/Directions.h"
#include "view/camera/GameMainCamera.h"

namespace interface {

inline engine::Vector3 StickDirection(engine::Vector2 axis) {
  const engine::Camera* const camera = battle::GameMainCamera::Instance->camera();
  if (!camera) return {axis.x, 0, axis.y};
  const engine::Transform& view = camera->GetTransform();
  return CommonExtern::ClearYAndNormalize(view.GetForward()) * axis.y +
         CommonExtern::ClearYAndNormalize(view.GetRight()) * axis.x;
}

}  // namespace interface
