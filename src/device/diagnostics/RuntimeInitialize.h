// Runs the first steps of the program, before any game object exists.
#pragma once

namespace device {

class RuntimeInitialize {
 public:
  // Registers these steps. Call it before the program starts to run.
  static void Install();

  static void AfterAssembliesLoaded();
  static void BeforeSplashScreen();
  static void BeforeSceneLoad();
  static void AfterSceneLoad();
};

}  // namespace device
