// Switches on everything that shows a battle on the screen. Programs without a view don't call it; their
// battles have the same results.
#pragma once

namespace battle {

class BattleView {
 public:
  // Creates the view's objects. The battle calls them only through abstract classes of its own, as it must
  // also run without a view.
  static void Install();
  static void Uninstall();

  // Call `UpdateEffects` and then `UpdateCamera` late in each frame. Without a view they do nothing. If
  // `testScene` is true, `UpdateCamera` itself picks a camera and lets it follow this device's player.
  static void UpdateEffects();
  static void UpdateCamera(bool testScene);
};

}  // namespace battle
