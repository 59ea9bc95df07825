// What all mirroring surfaces share.
#pragma once

#include "engine/stage/rendering/Camera.h"
#include "engine/stage/rendering/Renderer.h"

namespace battle {

// A plane by its normal and a point on it.
engine::Matrix ReflectAt(engine::Vector3 normal, engine::Vector3 point, float offset = 0);

// Draws what a camera with a mirrored view sees, without the surface itself. Mirrors don't show other
// mirrors' pictures of this moment: while one is at work, false.
bool RenderMirrored(engine::Camera& camera, engine::Renderer* surface);

// Pictures of these are on the surface: shown, or none.
void ShowReflection(engine::Material& material, engine::RenderTexture* picture);

}  // namespace battle
