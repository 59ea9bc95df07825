// What happens at the first moments of the program, before anything of the game exists.
#pragma once

namespace device {

class RuntimeInitialize {
 public:
  // To be called before the program runs.
  static void Install();

  static void AfterAssembliesLoaded();
  static void BeforeSplashScreen();
  static void BeforeSceneLoad();
  static void AfterSceneLoad();
};

}  // namespace device
