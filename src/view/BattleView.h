// Switches on everything that a battle shows. A program without a view leaves it off; battles run the same.
#pragma once

namespace battle {

class BattleView {
 public:
  // Installs the view behind the ports through which the battle reaches it.
  static void Install();
  static void Uninstall();

  // Call them late in each frame, in this order. They do nothing while the view is off. With `testScene` the
  // camera finds its own target.
  static void UpdateEffects();
  static void UpdateCamera(bool testScene);
};

}  // namespace battle
