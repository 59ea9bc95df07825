// Registers the types of this folder, such as cameras, renderers and colliders, for scenes, templates and
// scripts.
#pragma once

namespace engine {

void RegisterSceneTypes();

}  // namespace engine
