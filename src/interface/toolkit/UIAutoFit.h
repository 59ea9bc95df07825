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

  // The screen's safe area as JSON, in pixels; empty if it has no insets.
  static std::string ReadScreen();
  // Replaced by a function that asks the host application, if there is one.
  static inline std::function<std::string()> GetScreenSafeArea = &ReadScreen;

  // Does nothing after the first success, or if the device's insets are unknown.
  void FitFrame();
  // Sets the orientation given by the build data.
  void SetOrientation();
  void OnCreated() override { FitScale(); }

  // Clears what was found out about the device.
  static void Reset();

 private:
  void FitScale();
  void Fit();
  static void InitFrameConfig();
  // Null if the device doesn't answer.
  static engine::Json AskDevice();
  static engine::Json FindInTable();
  static float GetOffset(const char* key);

  static inline std::string deviceModel;
  static inline engine::Json frameConfig;
  static inline bool initedFrameConfig = false;
  bool fitted_ = false;
};

}  // namespace interface
