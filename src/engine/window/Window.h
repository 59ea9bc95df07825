// The program's window. It reports to Input, Screen and Application what people do, and a painter draws in
// it. Main thread only.
#pragma once

#include <memory>
#include <string>

#include "engine/draw/GraphicsContext.h"
#include "engine/window/Fingers.h"

struct SDL_Window;
struct _SDL_Sensor;
union SDL_Event;

namespace engine {

class Window final : public draw::GraphicsContext {
 public:
  // Null when there is no display or no window can be opened on it; the reason is logged.
  static std::unique_ptr<Window> Open(const std::string& title, Vector2Int size);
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
  explicit Window(SDL_Window* window) : window_(window) {}
  bool MakeContext();
  void Take(const SDL_Event& event);
  void ReleaseAll();
  void TakeTouch(const SDL_Event& event);
  void ReportScreen() const;
  void ReportRotation();
  void FollowWishes();
  // Converts a position in window units, with y down from the top, to pixels with y up from the bottom.
  Vector2 ToPixels(float x, float y) const;

  SDL_Window* window_;
  // The window or its display was lost: SDL functions must not be called any more.
  bool lost_ = false;
  bool toldLoss_ = false;
  bool closed_ = false;
  void* context_ = nullptr;
  uint32_t generation_ = 0;
  _SDL_Sensor* gyroscope_ = nullptr;
  bool soughtGyroscope_ = false;
  Fingers fingers_;
  int orientationMask_ = -1;  // allowed orientations last passed to SDL, one bit each
};

}  // namespace engine
