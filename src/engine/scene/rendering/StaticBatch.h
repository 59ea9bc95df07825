// Joins the meshes of many renderers into one, which is faster to draw.
#pragma once

#include <memory>
#include <span>

#include "engine/scene/rendering/Renderer.h"

namespace engine {

// Joins the meshes of the renderers into the returned one, and makes each renderer draw its part of it.
// Returns null when there is nothing to join.
std::unique_ptr<Mesh> CombineMeshes(std::span<MeshRenderer* const> renderers);

}  // namespace engine
