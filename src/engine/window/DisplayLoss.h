// Keeps the program running when its display is lost, which ends a program by default.
#pragma once

struct SDL_Window;

namespace engine {

// Sets `lost` when the window or its display goes, after which nothing of the window may be used.
void SurviveDisplay(SDL_Window* window, bool& lost);

}  // namespace engine
