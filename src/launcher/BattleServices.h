// Services of the battle that the game manager needs; the battle implements them.
#pragma once

namespace launcher {

class BattleServices {
 public:
  virtual ~BattleServices() = default;
  // Null in programs without battles.
  static inline BattleServices* current = nullptr;

  // Initializes the battle's clock and preallocates its memory.
  virtual void InitLockstep() = 0;
  // The following two functions are called once a frame, after the simulation. If `testScene` is true, the
  // camera finds the player's character itself.
  virtual void UpdateEffects() = 0;
  virtual void UpdateCamera(bool testScene) = 0;
  virtual bool HasRoom() const = 0;
};

}  // namespace launcher
