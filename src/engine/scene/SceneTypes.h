// Registers everything that scenes, templates and scripts may use of the stage.
#pragma once

namespace engine {

void RegisterSceneTypes();

}  // namespace engine
