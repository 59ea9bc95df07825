/*
 * Tests the window on SDL's offscreen driver, with real SDL events and an OpenGL ES context. The
 * fixture puts its own Input, Screen and Application in place of the services, opens a window of
 * 320 by 200 and remembers the SDL window behind it. A test pushes an event, lets the window take
 * it and begins a new input frame; it then reads the effect from those three objects. SDL counts y
 * from the top and the engine from the bottom, so the expected heights are turned over.
 */
#include "engine/window/Window.h"

#define SDL_MAIN_HANDLED
#include <GLES3/gl3.h>
#include <SDL2/SDL.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Application.h"
#include "engine/Input.h"
#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/base/Log.h"

namespace engine {
namespace {

// A window that isn't shown on any screen.
class WindowTest : public testing::Test {
 protected:
  // The graphics driver stays loaded: unloaded, it leaves memory behind.
  static void SetUpTestSuite() {
    // The driver must be chosen before the video part of SDL starts, as SDL reads the variable
    // then.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    SDL_GL_LoadLibrary(nullptr);
  }
  WindowTest() {
    window = Window::Open("Test", {320, 200});
    // Works because opening the window leaves its context current; the tests need this handle to
    // resize and hide it.
    sdl = SDL_GL_GetCurrentWindow();
  }
  // The window hands the event to the input, and BeginFrame makes it visible as a change of that
  // frame. As each call begins a frame, WentDown and WentUp must be asked before the next one.
  void Happen(SDL_Event event) {
    SDL_PushEvent(&event);
    window->TakeEvents();
    input.BeginFrame();
  }
  void Key_(uint32_t type, SDL_Keycode code) {
    SDL_Event event{};
    event.type = type;
    event.key.keysym.sym = code;
    Happen(event);
  }
  // SDL gives finger positions as parts of the window from 0 to 1, not in pixels.
  void Finger(uint32_t type, SDL_FingerID id, float x, float y) {
    SDL_Event event{};
    event.type = type;
    event.tfinger.fingerId = id;
    event.tfinger.x = x;
    event.tfinger.y = y;
    Happen(event);
  }
  Input input;
  Screen screen;
  Application application;
  ServiceStandIn<Input> replaceInput{input};
  ServiceStandIn<Screen> replaceScreen{screen};
  ServiceStandIn<Application> replaceApplication{application};
  std::unique_ptr<Window> window;
  SDL_Window* sdl = nullptr;
};

TEST_F(WindowTest, CanBeDrawnInResizedAndHidden) {
  ASSERT_TRUE(window);
  ASSERT_TRUE(window->MakeCurrent());
  EXPECT_THAT(reinterpret_cast<const char*>(glGetString(GL_VERSION)), testing::HasSubstr("OpenGL ES 3"));
  EXPECT_EQ(window->GetGeneration(), 1u);
  GLint stencil = 0;
  glGetIntegerv(GL_STENCIL_BITS, &stencil);
  EXPECT_EQ(stencil, 8);  // for what must darken only once
  window->Present();
  EXPECT_EQ(screen.width, 320);
  EXPECT_EQ(screen.safeArea.height, 200);

  SDL_SetWindowSize(sdl, 500, 300);
  window->TakeEvents();
  EXPECT_EQ(screen.width, 500);
  EXPECT_EQ(screen.safeArea.width, 500);
  EXPECT_TRUE(window->MakeCurrent());

  SDL_HideWindow(sdl);
  window->TakeEvents();
  // A hidden window refuses to be drawn in, but hiding isn't closing: the program goes on. The
  // generation is still 1 at the end, so neither resizing nor hiding has made a new context.
  EXPECT_FALSE(window->MakeCurrent());
  EXPECT_FALSE(application.IsQuitting());
  SDL_ShowWindow(sdl);
  EXPECT_TRUE(window->MakeCurrent());
  EXPECT_EQ(window->GetGeneration(), 1u);
}

TEST_F(WindowTest, ReportsKeysMouseAndWheel) {
  ASSERT_TRUE(window);
  const std::pair<SDL_Keycode, Key> keys[] = {
      {SDLK_a, Key::A},          {SDLK_z, Key::Z},     {SDLK_9, Key::Digit9},    {SDLK_KP_0, Key::Keypad0},
      {SDLK_KP_9, Key::Keypad9}, {SDLK_F12, Key::F12}, {SDLK_AC_BACK, Key::Back}};
  for (const auto& [code, key] : keys) {
    Key_(SDL_KEYDOWN, code);
    EXPECT_TRUE(input.WentDown(key)) << code;
    Key_(SDL_KEYUP, code);
    EXPECT_TRUE(input.WentUp(key)) << code;
  }
  // A key that isn't in the table; taking it must not disturb what follows.
  Key_(SDL_KEYDOWN, SDLK_PRINTSCREEN);
  input.wantsText = true;
  // Lets the window see the wish for text before the text itself arrives.
  window->TakeEvents();
  SDL_Event text{};
  text.type = SDL_TEXTINPUT;
  std::snprintf(text.text.text, sizeof text.text.text, "é");
  Happen(text);
  EXPECT_EQ(input.GetText(), "é");

  SDL_Event event{};
  event.type = SDL_MOUSEBUTTONDOWN;
  event.button.button = SDL_BUTTON_RIGHT;
  event.button.x = 10;
  event.button.y = 50;
  Happen(event);
  // The engine numbers the right button 1, unlike SDL. The mouse at 50 from the top is at 200 - 50
  // = 150 from the bottom.
  EXPECT_TRUE(input.ButtonWentDown(1));
  EXPECT_EQ(input.GetMousePosition(), (Vector2{10, 150}));
  // Clears the union, so that the fields of the button aren't read as those of the wheel.
  event = {};
  event.type = SDL_MOUSEWHEEL;
  event.wheel.preciseY = -2;
  Happen(event);
  EXPECT_EQ(input.GetWheel().y, -2);
}

TEST_F(WindowTest, AsksForTheSafeAreaWheneverItsSizeChanges) {
  std::vector<Vector2Int> asked;
  // The screen already has the size of the new window, and still the safe area must be asked for.
  screen.width = 320;
  screen.height = 200;
  // Closes the old window first; the assignment alone would open the new one while the old still
  // exists.
  window.reset();
  window = Window::Open("Test", {320, 200}, [&](Vector2Int size) {
    asked.push_back(size);
    return Rect{10, 0, static_cast<float>(size.x - 10), static_cast<float>(size.y)};
  });
  ASSERT_TRUE(window);
  window->TakeEvents();
  EXPECT_EQ(screen.safeArea.x, 10);
  SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 500, 300);
  window->TakeEvents();
  // Nothing has changed since the call before, so this one must not ask again: two sizes, two
  // questions.
  window->TakeEvents();
  EXPECT_EQ(screen.safeArea.width, 490);
  EXPECT_THAT(asked, testing::ElementsAre(Vector2Int{320, 200}, Vector2Int{500, 300}));
}

// When text input has stopped from outside, the window withdraws the wish instead of bringing the
// keyboard back. The second round shows that it can be asked for again.
TEST_F(WindowTest, AKeyboardThatThePlayerHidesStaysHidden) {
  ASSERT_TRUE(window);
  for (int i = 0; i < 2; ++i) {
    input.wantsText = true;
    window->TakeEvents();
    EXPECT_TRUE(SDL_IsTextInputActive());
    SDL_StopTextInput();  // as SDL does when the keyboard is hidden
    window->TakeEvents();
    EXPECT_FALSE(SDL_IsTextInputActive());
    EXPECT_FALSE(input.wantsText);
  }
}

TEST_F(WindowTest, NumbersFingersAsTheyComeDown) {
  ASSERT_TRUE(window);
  Finger(SDL_FINGERDOWN, 77, 0.5f, 0.25f);
  // An identifier too large for 32 bits, which still becomes the small number 1.
  Finger(SDL_FINGERDOWN, 1234567890123, 1, 1);
  Finger(SDL_FINGERMOTION, 77, 0.25f, 0.25f);
  Finger(SDL_FINGERMOTION, 5, 0, 0);  // one that was never down
  ASSERT_EQ(input.GetTouches().size(), 2u);
  EXPECT_EQ(input.GetTouches()[0].finger, 0);
  // 0.25 * 320 = 80, and 200 - 0.25 * 200 = 150.
  EXPECT_EQ(input.GetTouches()[0].position, (Vector2{80, 150}));
  EXPECT_EQ(input.GetTouches()[1].finger, 1);
  EXPECT_EQ(input.GetTouches()[1].position, (Vector2{320, 0}));
  Finger(SDL_FINGERUP, 77, 0, 0);
  EXPECT_EQ(input.GetTouches()[0].phase, TouchPhase::Ended);
  Finger(SDL_FINGERDOWN, 78, 0, 0);
  ASSERT_EQ(input.GetTouches().size(), 2u);
  // The number 0 is free again after finger 77 ended, so the new finger gets it, although it
  // stands behind finger 1 in the list.
  EXPECT_EQ(input.GetTouches()[1].finger, 0);
}

// A minimised window may never hear of the key or finger being lifted, so it ends them itself. The
// finger is forgotten as well: its later motion doesn't bring the touch back.
TEST_F(WindowTest, MinimisedItLetsGoOfAll) {
  ASSERT_TRUE(window);
  Finger(SDL_FINGERDOWN, 77, 0.5f, 0.25f);
  Key_(SDL_KEYDOWN, SDLK_a);
  SDL_Event event{};
  event.type = SDL_WINDOWEVENT;
  event.window.event = SDL_WINDOWEVENT_MINIMIZED;
  Happen(event);
  EXPECT_TRUE(input.WentUp(Key::A));
  ASSERT_EQ(input.GetTouches().size(), 1u);
  EXPECT_EQ(input.GetTouches()[0].phase, TouchPhase::Cancelled);
  Finger(SDL_FINGERMOTION, 77, 0, 0);
  EXPECT_TRUE(input.GetTouches().empty());
}

TEST_F(WindowTest, AskedToCloseItEndsTheProgram) {
  ASSERT_TRUE(window);
  SDL_Event event{};
  event.type = SDL_QUIT;
  Happen(event);
  EXPECT_TRUE(application.IsQuitting());
  EXPECT_TRUE(window->IsClosed());
}

TEST(Window, SaysThatThereIsNoDisplay) {
  // SDL_VIDEODRIVER has to go too, as the fixture above may have set it to a driver that needs no
  // display.
  for (const char* name : {"DISPLAY", "WAYLAND_DISPLAY", "SDL_VIDEODRIVER"}) unsetenv(name);
  const LogCapture log;
  EXPECT_FALSE(Window::Open("Test", {320, 200}));
  ASSERT_EQ(log.Lines().size(), 1u);
  EXPECT_EQ(log.Lines()[0].text, "No window: there is no display");
}

}  // namespace
}  // namespace engine
