// What the start of the game asks of the battle, which knows more than it does.
#pragma once

namespace launcher {

class BattleServices {
 public:
  virtual ~BattleServices() = default;
  // Null where there are no battles.
  static inline BattleServices* current = nullptr;

  // Makes the battle's clock ready, with all it allocates.
  virtual void InitLockstep() = 0;
  // Once a frame, after the simulation. In a developer's test scene the camera looks for its player by
  // itself.
  virtual void UpdateEffects() = 0;
  virtual void UpdateCamera(bool testScene) = 0;
  virtual bool HasRoom() const = 0;
};

}  // namespace launcher
