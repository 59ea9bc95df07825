// Shows the game in a window, or saves pictures to a folder if there is no display. Battles run the same
// without this.
#pragma once

#include <chrono>
#include <filesystem>
#include <memory>

namespace engine {
class Window;
namespace draw {
class GraphicsContext;
class Painter;
}  // namespace draw
}  // namespace engine

namespace app {

class Display {
 public:
  // Reads the launch settings: "screen=1" opens a window, "pictures=FOLDER" sets the folder for pictures,
  // "view=1" runs the view without drawing. Null without any of them. Create it after the game has started,
  // and destroy it after the last frame.
  static std::unique_ptr<Display> Open();
  ~Display();
  Display(const Display&) = delete;

 private:
  explicit Display(std::filesystem::path pictures);
  void Follow();
  void Show();
  void SavePicture();

  const std::filesystem::path pictures_;  // empty when a window is open
  std::unique_ptr<engine::Window> window_;
  std::unique_ptr<engine::draw::GraphicsContext> hidden_;
  std::unique_ptr<engine::draw::Painter> painter_;  // null when nothing is drawn
  std::chrono::nanoseconds nextPicture_{};
  int saved_ = 0;
  bool closed_ = false;  // the closed window was reported
};

}  // namespace app
