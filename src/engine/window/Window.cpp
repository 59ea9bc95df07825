/*
 * Opens an SDL window with an OpenGL ES context and turns SDL's events into calls on Input, Screen
 * and Application. Open prepares SDL, creates the window and its context, and then has lost_
 * watched. TakeEvents empties the event queue through Take, then copies the state of screen and
 * gyroscope to the services and applies what Screen and Input ask for. Once lost_ is set, the
 * public methods and the destructor stay away from SDL. generation_ rises with each new context,
 * which tells a painter that what it made in the earlier one is gone.
 */
#include "engine/window/Window.h"

#define SDL_MAIN_HANDLED
#include <SDL2/SDL.h>

#include <cstdlib>
#include <utility>

#include "engine/Application.h"
#include "engine/Device.h"
#include "engine/Input.h"
#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "engine/window/DisplayLoss.h"
#include "engine/window/Keys.h"

namespace engine {
namespace {

// Open starts these subsystems and the destructor stops them, so both must use the same set.
// Sensors are started separately, and only on demand.
constexpr uint32_t kSubsystems = SDL_INIT_VIDEO;

// Without a display SDL would open an invisible window and log errors, so check first.
bool HasDisplay() {
#ifdef __ANDROID__
  return true;
#else
  // One variable with a value is enough; a variable that is set but empty counts as missing.
  for (const char* name : {"DISPLAY", "WAYLAND_DISPLAY", "SDL_VIDEODRIVER"}) {
    if (const char* const value = std::getenv(name); value && *value) return true;
  }
  return false;
#endif
}

void SetUpLibrary() {
  // SDL_MAIN_HANDLED keeps SDL from replacing main, so SDL must be told that the program has done
  // the start-up itself. This and the hints come before SDL_InitSubSystem, as SDL reads some hints
  // only while it starts.
  SDL_SetMainReady();
  // The program handles signals itself.
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  // Touches must not arrive as mouse events too, nor the mouse as touches.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  // The back button then arrives as SDLK_AC_BACK, which ToKey turns into Key::Back, instead of
  // closing the activity.
  SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
  // In the background the program must not stop, as the match goes on.
  SDL_SetHint(SDL_HINT_ANDROID_BLOCK_ON_PAUSE, "0");
#ifdef __ANDROID__
  Device::openAddress = [](const std::string& url) -> std::string {
    return SDL_OpenURL(url.c_str()) == 0 ? "" : SDL_GetError();
  };
#endif
}

ScreenOrientation OrientationOf(SDL_Window* window) {
  switch (SDL_GetDisplayOrientation(SDL_GetWindowDisplayIndex(window))) {
    case SDL_ORIENTATION_PORTRAIT:
      return ScreenOrientation::Portrait;
    case SDL_ORIENTATION_PORTRAIT_FLIPPED:
      return ScreenOrientation::PortraitUpsideDown;
    case SDL_ORIENTATION_LANDSCAPE_FLIPPED:
      return ScreenOrientation::LandscapeRight;
    // Covers plain landscape and also displays whose orientation SDL doesn't know, as is usual on
    // a desktop.
    default:
      return ScreenOrientation::LandscapeLeft;
  }
}

}  // namespace

std::unique_ptr<Window> Window::Open(const std::string& title, Vector2Int size, SafeAreaFinder findSafeArea) {
  const auto fail = [](const char* reason) {
    Log::Info("No window: {0}", reason);
    return nullptr;
  };
  if (!HasDisplay()) return fail("there is no display");
  SetUpLibrary();
  if (SDL_InitSubSystem(kSubsystems) != 0) return fail(SDL_GetError());
  // SDL resets these attributes each time its video subsystem starts.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  // These are minimum sizes. SDL chooses the window's pixel format by them, so they must be set
  // before SDL_CreateWindow.
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
  SDL_Window* const made =
      SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                       SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (!made) {
    // Logged before the subsystem stops, so that the message is still that of the failed window.
    // No Window object exists yet, so the subsystem must be stopped by hand.
    fail(SDL_GetError());
    SDL_QuitSubSystem(kSubsystems);
    return nullptr;
  }
  // The constructor is private, so std::make_unique can't call it. From here on the destructor
  // cleans up after a failure, also without a context.
  std::unique_ptr<Window> window(new Window(made, std::move(findSafeArea)));
  if (!window->MakeContext()) return fail(SDL_GetError());
  // Takes lost_ by reference, so the object must stay at its address; it lives on the heap and
  // can't be copied.
  SurviveDisplay(window->window_, window->lost_);
  window->ReportScreen();
  return window;
}

Window::~Window() {
  // After a loss the SDL objects are left as they are, since even freeing them would use the
  // broken display.
  if (lost_) return;
  if (gyroscope_) {
    // An open gyroscope means that the sensor subsystem is still running; ReportRotation stops it
    // itself when it finds none.
    SDL_SensorClose(gyroscope_);
    SDL_QuitSubSystem(SDL_INIT_SENSOR);
  }
  if (context_) SDL_GL_DeleteContext(context_);
  SDL_DestroyWindow(window_);
  SDL_QuitSubSystem(kSubsystems);
}

// ---- OpenGL context

bool Window::MakeContext() {
  // If creation fails, context_ is null and generation_ unchanged, so the next MakeCurrent tries
  // again.
  if (context_) SDL_GL_DeleteContext(context_);
  context_ = SDL_GL_CreateContext(window_);
  if (!context_) return false;
  ++generation_;
  // Application limits the frame rate, so don't wait for the display.
  SDL_GL_SetSwapInterval(0);
  return true;
}

// False means that nothing can be drawn now, be it for a hidden or minimised window or for want of
// a context. A context that can't be made current is replaced, so compare GetGeneration after each
// call.
bool Window::MakeCurrent() {
  if (lost_ || SDL_GetWindowFlags(window_) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED)) return false;
  if (context_ && SDL_GL_MakeCurrent(window_, context_) == 0) return true;
  return MakeContext();
}

void Window::Present() {
  if (!lost_) SDL_GL_SwapWindow(window_);
}

Vector2Int Window::GetSize() const {
  Vector2Int size;
  // Gives pixels, which on a high-density display are more than the units of SDL_GetWindowSize.
  if (!lost_) SDL_GL_GetDrawableSize(window_, &size.x, &size.y);
  return size;
}

// ---- Events

void Window::TakeEvents() {
  SDL_Event event;
  while (!lost_ && SDL_PollEvent(&event)) Take(event);
  // The loss can happen while events are being polled, which is why the loop tests lost_ before
  // each poll and it is tested again here. The warning is logged once, though this runs every
  // frame.
  if (lost_) {
    if (!std::exchange(toldLoss_, true)) Log::Warning("The display is gone; the game goes on without it");
    return;
  }
  ReportScreen();
  ReportRotation();
  FollowWishes();
}

void Window::Take(const SDL_Event& event) {
  Application& application = Service<Application>();
  Input& input = Service<Input>();
  switch (event.type) {
    case SDL_QUIT:
      // Set only here, so that IsClosed stays false when the platform ends the program.
      closed_ = true;
      return application.Quit();
    case SDL_APP_TERMINATING:
      return application.Quit();
    case SDL_APP_WILLENTERBACKGROUND:
      ReleaseAll();
      return application.SetPaused(true);
    case SDL_APP_DIDENTERFOREGROUND:
      return application.SetPaused(false);
    case SDL_RENDER_DEVICE_RESET:
      // SDL has replaced a lost OpenGL context by a new one.
      context_ = SDL_GL_GetCurrentContext();
      // Textures, buffers and shaders of the old context don't exist in the new one.
      ++generation_;
      return;
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST ||
          event.window.event == SDL_WINDOWEVENT_MINIMIZED || event.window.event == SDL_WINDOWEVENT_HIDDEN)
        ReleaseAll();
      return;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      if (const Key key = ToKey(event.key.keysym.sym); key != Key::None)
        input.ReportKey(key, event.type == SDL_KEYDOWN);
      return;
    case SDL_TEXTINPUT:
      return input.ReportText(event.text.text);
    case SDL_MOUSEMOTION:
      return input.ReportMouse(
          ToPixels(static_cast<float>(event.motion.x), static_cast<float>(event.motion.y)));
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
      // The position in this array is Input's button number: left 0, right 1, middle 2. SDL has
      // middle before right. Other buttons only move the pointer.
      constexpr int32_t kButtons[] = {SDL_BUTTON_LEFT, SDL_BUTTON_RIGHT, SDL_BUTTON_MIDDLE};
      // The position goes first, so that the press or release counts at the place where it
      // happened.
      input.ReportMouse(ToPixels(static_cast<float>(event.button.x), static_cast<float>(event.button.y)));
      for (int32_t i = 0; i < 3; ++i) {
        if (event.button.button == kButtons[i]) input.ReportButton(i, event.type == SDL_MOUSEBUTTONDOWN);
      }
      return;
    }
    case SDL_MOUSEWHEEL:
      return input.ReportWheel({event.wheel.preciseX, event.wheel.preciseY});
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      return TakeTouch(event);
    default:
      return;
  }
}

// Releases all keys and touches, as SDL doesn't report their end while the window has no focus.
void Window::ReleaseAll() {
  Input& input = Service<Input>();
  input.ReleaseKeysAndButtons();
  // Cancelled touches don't count as ended ones. A finger that stays on the screen is unknown from
  // here on, so TakeTouch ignores it until it is put down anew.
  for (const int32_t finger : fingers_.GetDown()) input.CancelTouch(finger);
  fingers_ = {};
}

void Window::TakeTouch(const SDL_Event& event) {
  const SDL_TouchFingerEvent& touch = event.tfinger;
  const bool began = event.type == SDL_FINGERDOWN;
  const int32_t finger = began ? fingers_.Down(touch.fingerId) : fingers_.Find(touch.fingerId);
  if (finger < 0) return;
  const bool ended = event.type == SDL_FINGERUP;
  // Frees the number for the next finger; the local copy still serves for the report. With fingers
  // 0 and 1 down, lifting 0 makes the next new finger 0 again.
  if (ended) fingers_.Up(finger);
  // SDL gives touches as fractions of the window with y down, Input wants pixels with y up. In a
  // window of 1920 x 1080, a touch at (0.5, 0.25) becomes (960, 810).
  const Vector2Int size = GetSize();
  Service<Input>().ReportTouch(
      finger,
      began   ? TouchPhase::Began
      : ended ? TouchPhase::Ended
              : TouchPhase::Moved,
      {touch.x * static_cast<float>(size.x), (1 - touch.y) * static_cast<float>(size.y)});
}

Vector2 Window::ToPixels(float x, float y) const {
  // With 800 x 600 units and 1600 x 1200 pixels, the point (100, 50) becomes (200, 1100). The
  // lower limit of 1 prevents a division by zero.
  Vector2Int units;
  SDL_GetWindowSize(window_, &units.x, &units.y);
  const Vector2Int size = GetSize();
  return {
      x * static_cast<float>(size.x) / static_cast<float>(std::max(units.x, 1)),
      static_cast<float>(size.y) - y * static_cast<float>(size.y) / static_cast<float>(std::max(units.y, 1))};
}

void Window::ReportScreen() {
  Screen& screen = Service<Screen>();
  const Vector2Int size = GetSize();
  if (size.x <= 0 || size.y <= 0) return;  // the window is minimised
  screen.width = size.x;
  screen.height = size.y;
  // Resolution and dpi are replaced only if SDL knows them; otherwise the earlier values stay.
  const int display = SDL_GetWindowDisplayIndex(window_);
  if (SDL_DisplayMode mode; SDL_GetDesktopDisplayMode(display, &mode) == 0)
    screen.resolution = {mode.w, mode.h};
  if (float dpi = 0; SDL_GetDisplayDPI(display, &dpi, nullptr, nullptr) == 0 && dpi > 0) screen.dpi = dpi;
  screen.orientation = OrientationOf(window_);
  // Turning a phone by half a turn keeps the size but moves the notch, so the orientation is
  // compared too. Without a change the finder isn't called, although this runs every frame.
  const std::pair shape(size, screen.orientation);
  if (safeAreaOf_ == shape) return;
  safeAreaOf_ = shape;
  screen.safeArea = findSafeArea_ ? findSafeArea_(size)
                                  : Rect{0, 0, static_cast<float>(size.x), static_cast<float>(size.y)};
}

void Window::ReportRotation() {
  Input& input = Service<Input>();
  if (!input.gyroscope) return;
  // The search happens once, when Input first asks for the gyroscope. If there is none, later
  // frames don't search again.
  if (!std::exchange(soughtGyroscope_, true) && SDL_InitSubSystem(SDL_INIT_SENSOR) == 0) {
    for (int i = 0; i < SDL_NumSensors() && !gyroscope_; ++i) {
      if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_GYRO) gyroscope_ = SDL_SensorOpen(i);
    }
    // Balances the successful start above, as the destructor stops the subsystem only for an open
    // gyroscope.
    if (!gyroscope_) SDL_QuitSubSystem(SDL_INIT_SENSOR);
  }
  if (float rate[3]; gyroscope_ && SDL_SensorGetData(gyroscope_, rate, 3) == 0)
    input.ReportRotationRate({rate[0], rate[1], rate[2]});
}

// On a phone, starting text input also shows the keyboard, and stopping it hides the keyboard.
void Window::ShowKeyboard() {
  // A reference, so clearing it below also tells Input that the text input is over. Without that,
  // the keyboard would return in the same frame in which the player hid it.
  bool& wanted = Service<Input>().wantsText;
  const bool isOn = SDL_IsTextInputActive() == SDL_TRUE;
  // SDL has ended the text input, as the player has hidden the keyboard.
  if (tookText_ && !isOn) wanted = false;
  if (wanted != isOn) (wanted ? &SDL_StartTextInput : &SDL_StopTextInput)();
  tookText_ = wanted;
}

void Window::FollowWishes() {
  const Screen& screen = Service<Screen>();
  // Equal values mean a conflict: the screen shall never sleep but the screen saver is enabled, or
  // the reverse. SDL is called only then.
  if (screen.neverSleeps == (SDL_IsScreenSaverEnabled() == SDL_TRUE))
    (screen.neverSleeps ? &SDL_DisableScreenSaver : &SDL_EnableScreenSaver)();
  ShowKeyboard();
  const std::pair<bool, const char*> allowed[] = {
      {screen.autorotateToPortrait, "Portrait "},
      {screen.autorotateToPortraitUpsideDown, "PortraitUpsideDown "},
      {screen.autorotateToLandscapeLeft, "LandscapeLeft "},
      {screen.autorotateToLandscapeRight, "LandscapeRight "}};
  std::string names;
  int wishes = 0;
  for (const auto& [wanted, name] : allowed) {
    // Builds one bit for each orientation, the first being the highest: portrait 8, upside down 4,
    // landscape left 2, right 1. Both landscapes give 3.
    wishes = wishes * 2 + wanted;
    if (wanted) names += name;
  }
  // The mask starts at -1, which no set of wishes gives, so the first call always reaches SDL.
  if (std::exchange(orientationMask_, wishes) == wishes) return;
  SDL_SetHint(SDL_HINT_ORIENTATIONS, names.c_str());
  // A phone reads the orientation hint only when this function is called.
  SDL_SetWindowResizable(window_, SDL_TRUE);
}

}  // namespace engine
