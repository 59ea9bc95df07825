// Everything that a battle shows, switched on together. A program that shows nothing leaves it off and plays
// the same battles.
#pragma once

#include <functional>

namespace battle {

class View {
 public:
  // Hides or shows the interface; the program's start fills it in.
  static inline std::function<void(bool)> EnableGUI;

  // Fills what the battle tells and asks about its looks.
  static void Install();
  static void Uninstall();

  // Late in each frame, in this order; nothing happens while the view is off. In a developer's test scene the
  // camera finds its way by itself.
  static void UpdateEffects();
  static void UpdateCamera(bool testScene);
};

}  // namespace battle
