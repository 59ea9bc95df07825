// The program's window. It reports to Input, Screen and Application what people do, and a painter draws in
// it. Main thread only.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/Screen.h"
#include "engine/draw/GraphicsContext.h"
#include "engine/window/Fingers.h"

struct SDL_Window;
struct _SDL_Sensor;
union SDL_Event;

namespace engine {

class Window final : public draw::GraphicsContext {
 public:
  // Returns the part without notches of a window of this size. Called whenever the window changes its size or
  // the phone is turned round.
  using SafeAreaFinder = std::function<Rect(Vector2Int size)>;
  // Null when there is no display or no window can be opened on it; the reason is logged. Without
  // `findSafeArea` the whole window counts as safe.
  static std::unique_ptr<Window> Open(const std::string& title, Vector2Int size,
                                      SafeAreaFinder findSafeArea = {});
  ~Window() override;
  Window(const Window&) = delete;

  // Reports all events since the last call. Call it once before each frame, also while the program is paused.
  void TakeEvents();

  // Whether the user has closed the window.
  bool IsClosed() const { return closed_; }
  // Whether the window or its display was lost. The game continues without it.
  bool IsLost() const { return lost_; }

  bool MakeCurrent() override;
  void Present() override;
  Vector2Int GetSize() const override;
  uint32_t GetGeneration() const override { return generation_; }

 private:
  Window(SDL_Window* window, SafeAreaFinder findSafeArea)
      : window_(window), findSafeArea_(std::move(findSafeArea)) {}
  bool MakeContext();
  void Take(const SDL_Event& event);
  void ReleaseAll();
  void TakeTouch(const SDL_Event& event);
  void ReportScreen();
  void ReportRotation();
  void FollowWishes();
  void ShowKeyboard();
  // Converts a position in window units, with y down from the top, to pixels with y up from the bottom.
  Vector2 ToPixels(float x, float y) const;

  SDL_Window* window_;
  SafeAreaFinder findSafeArea_;
  // size and orientation for which the safe area was found last
  std::optional<std::pair<Vector2Int, ScreenOrientation>> safeAreaOf_;
  // The window or its display was lost: SDL functions must not be called any more.
  bool lost_ = false;
  bool toldLoss_ = false;
  bool closed_ = false;
  void* context_ = nullptr;
  uint32_t generation_ = 0;
  _SDL_Sensor* gyroscope_ = nullptr;
  bool soughtGyroscope_ = false;
  bool tookText_ = false;  // text input was on after the last frame
  Fingers fingers_;
  int orientationMask_ = -1;  // allowed orientations last passed to SDL, one bit each
};

}  // namespace engine
