// Everything that a battle shows, switched on together. A program that shows nothing leaves it off and plays
// the same battles.
#pragma once

namespace battle {

class View {
 public:
  // Fills what the battle tells and asks about its looks.
  static void Install();
  static void Uninstall();

  // Late in each frame, in this order; nothing happens while the view is off. In a developer's test scene the
  // camera finds its way by itself.
  static void UpdateEffects();
  static void UpdateCamera(bool testScene);
};

}  // namespace battle
