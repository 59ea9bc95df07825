// Functions shared by all mirrors.
#pragma once

#include "engine/scene/rendering/Camera.h"
#include "engine/scene/rendering/Renderer.h"

namespace battle {

// Returns the matrix that mirrors points at a plane. The plane is given by its normal and a point on it, and
// lies `offset` further along the normal.
engine::Matrix ReflectAt(engine::Vector3 normal, engine::Vector3 point, float offset = 0);

// Draws the mirrored view of a camera, without the mirror's own surface. Does nothing and returns false if
// another mirror is being drawn, as mirrors don't show each other.
bool RenderMirrored(engine::Camera& camera, engine::Renderer* surface);

// Shows the reflected picture on the mirror's material. Null switches the reflection off.
void ShowReflection(engine::Material& material, engine::RenderTexture* picture);

}  // namespace battle
