// Switches on everything that a battle shows. A program without a view leaves it off; battles run the same.
#pragma once

namespace battle {

class BattleView {
 public:
  // Installs the view, so that the battle reaches it through its ports.
  static void Install();
  static void Uninstall();

  // Call `UpdateEffects` and then `UpdateCamera` late in each frame. Both do nothing while the view is off.
  // With `testScene` the camera finds its own target.
  static void UpdateEffects();
  static void UpdateCamera(bool testScene);
};

}  // namespace battle
