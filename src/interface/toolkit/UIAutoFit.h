// Fits an interface to the screen: wider on wide screens, its child "Frame" clear of notches and rounded
// corners. It sits beside the interface's root component.
#pragma once

#include <functional>

#include "engine/SceneObject.h"
#include "engine/base/Json.h"
#include "engine/ui/Root.h"
#include "engine/ui/layout/SafeArea.h"

namespace interface {

class UIAutoFit final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIAutoFit>& type);

  enum class FitMode : int32_t { Relative, AbsoluteDp, AbsolutePx };
  static constexpr const char* LEFT_OFFSET = "leftOffset";
  static constexpr const char* RIGHT_OFFSET = "rightOffset";
  static constexpr const char* TOP_OFFSET = "topOffset";
  static constexpr const char* BOTTOM_OFFSET = "bottomOffset";

  // Asks the device for its insets, as a JSON text in pixels; empty when it knows of none.
  static std::string ReadScreen();
  // Whoever can ask the application around the game puts that in its place.
  static inline std::function<std::string()> GetScreenSafeArea = &ReadScreen;

  // Once, and only when the device's insets are known.
  void FitFrame();
  // As the build data want it.
  void SetOrientation();
  void OnCreated() override { FitScale(); }

  // Forgets what was found out about the device.
  static void Reset();

 private:
  void FitScale();
  void Fit();
  static void InitFrameConfig();
  // Null when the device didn't answer.
  static engine::Json AskDevice();
  static engine::Json FindInTable();
  static float GetOffset(const char* key);

  static inline std::string deviceModel;
  static inline engine::Json frameConfig;
  static inline bool initedFrameConfig = false;
  bool fitted_ = false;
};

}  // namespace interface
