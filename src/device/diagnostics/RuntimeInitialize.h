// Runs the first steps of the program, before any game object exists.
#pragma once

namespace device {

class RuntimeInitialize {
 public:
  // Call before the program runs.
  static void Install();

  static void AfterAssembliesLoaded();
  static void BeforeSplashScreen();
  static void BeforeSceneLoad();
  static void AfterSceneLoad();
};

}  // namespace device
