// Functions shared by all mirrors.
#pragma once

#include "engine/scene/rendering/Camera.h"
#include "engine/scene/rendering/Renderer.h"

namespace battle {

// Mirrors points at a plane, given by its normal and a point on it.
engine::Matrix ReflectAt(engine::Vector3 normal, engine::Vector3 point, float offset = 0);

// Renders a camera with a mirrored view, without the mirror's own surface. Returns false inside another
// mirror's rendering, as mirrors don't show each other.
bool RenderMirrored(engine::Camera& camera, engine::Renderer* surface);

// Shows the picture on the mirror's material; null switches the reflection off.
void ShowReflection(engine::Material& material, engine::RenderTexture* picture);

}  // namespace battle
