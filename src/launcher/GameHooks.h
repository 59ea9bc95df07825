// What the game manager needs of parts that know more than it does. Whoever knows fills its hook in when it
// starts; empty ones are skipped.
#pragma once

#include <functional>

namespace launcher {

struct GameHooks {
  // Makes the battle's clock ready, with all it allocates.
  static inline std::function<void()> InitLockstep;
  // Once a frame, after the simulation. In a developer's test scene the camera looks for its player by
  // itself.
  static inline std::function<void()> UpdateEffects;
  static inline std::function<void(bool testScene)> UpdateCamera;
  static inline std::function<bool()> HasRoom;
};

}  // namespace launcher
