// Joins the meshes of many renderers into one, which is faster to draw.
#pragma once

#include <memory>
#include <span>

#include "engine/scene/rendering/Renderer.h"

namespace engine {

// Each renderer then draws its part of the result. Null when there is nothing to join.
std::unique_ptr<Mesh> CombineMeshes(std::span<MeshRenderer* const> renderers);

}  // namespace engine
