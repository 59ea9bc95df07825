#include "interface/tutorial/GamePause.h"

#include "engine/World.h"

namespace interface {

std::shared_ptr<void> PauseGameTime() {
  static std::weak_ptr<void> current;
  engine::FrameTime& time = engine::Service<engine::World>().GetTime();
  time.scale = 0;
  if (const auto hold = current.lock()) return hold;
  const std::shared_ptr<void> hold(&time, [](void* paused) {
    // Do nothing if the world was replaced during the pause: the new one has its own time.
    if (engine::World::Exists() && &engine::Service<engine::World>().GetTime() == paused)
      engine::Service<engine::World>().GetTime().scale = 1;
  });
  current = hold;
  return hold;
}

}  // namespace interface
