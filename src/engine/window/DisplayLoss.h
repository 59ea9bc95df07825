// Keeps the program running when the connection to its display breaks, which by default ends a program.
#pragma once

struct SDL_Window;

namespace engine {

// Sets `lost` when the window or its display is gone. From then on, nothing may use the window.
void SurviveDisplay(SDL_Window* window, bool& lost);

}  // namespace engine
