// Shows the game: in a window where there is a display, else in pictures that it leaves in a folder. A
// program without one plays the same battles.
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
  // As the program was started: "screen=1" asks for it, "pictures=FOLDER" says where pictures go. Null
  // without either. To be opened once the game has started, and closed after the last frame.
  static std::unique_ptr<Display> Open();
  ~Display();
  Display(const Display&) = delete;

 private:
  explicit Display(std::filesystem::path pictures);
  void Follow();
  void Show();
  void SavePicture();

  const std::filesystem::path pictures_;  // empty in a window
  std::unique_ptr<engine::Window> window_;
  std::unique_ptr<engine::draw::GraphicsContext> hidden_;
  std::unique_ptr<engine::draw::Painter> painter_;
  std::chrono::nanoseconds nextPicture_{};
  int saved_ = 0;
  bool closed_ = false;  // and told so
};

}  // namespace app
