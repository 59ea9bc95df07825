#include "engine/window/DisplayLoss.h"

// The macros of this header replace many names, so don't include other headers of ours here.
#include <SDL2/SDL_syswm.h>

namespace engine {

void SurviveDisplay(SDL_Window* window, bool& lost) {
#ifdef SDL_VIDEO_DRIVER_X11
  SDL_SysWMinfo info;
  SDL_VERSION(&info.version);
  if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return;
  // The X library's default error handlers end the program, so replace all of them.
  static XID id;
  static bool* gone;
  id = info.info.x11.window;
  gone = &lost;
  XSetErrorHandler([](Display*, XErrorEvent* error) {
    if (error->resourceid == id) *gone = true;
    return 0;
  });
  XSetIOErrorHandler([](Display*) { return 0; });
  XSetIOErrorExitHandler(
      info.info.x11.display, [](Display*, void* flag) { *static_cast<bool*>(flag) = true; }, &lost);
#endif
}

}  // namespace engine
