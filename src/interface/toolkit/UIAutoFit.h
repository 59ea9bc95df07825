// Fits an interface to the screen. On wide screens the interface gets wider, and its child "Frame" keeps
// clear of notches and rounded corners. Belongs on the same object as the interface's root component.
#pragma once

#include <functional>
#include <optional>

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

  // Returns the screen's insets (the borders with notches or rounded corners) in pixels, as JSON. Empty if
  // there are none.
  static std::string ReadScreen();
  // Returns the insets. An application that runs the game replaces this by its own function.
  static inline std::function<std::string()> GetScreenSafeArea = &ReadScreen;

  // Returns the part of the screen without these insets. `size` is the screen's size in pixels.
  static engine::Rect FindSafeArea(engine::Vector2Int size);

  // Fits the child "Frame". Does nothing if that is done already, or if the device's insets are unknown.
  void FitFrame();
  // Turns the screen to the orientation that the build data gives.
  void SetOrientation();
  void OnCreated() override { FitScale(); }

  // Forgets the device's model and insets.
  static void Reset();

 private:
  void FitScale();
  void Fit();
  static void InitFrameConfig();
  struct Insets {
    float left, right, top, bottom;
  };
  // Asks the device for its insets. Returns nothing if it doesn't answer.
  static std::optional<Insets> AskDevice();
  // The device's answer as a row of the table "uiFrameFit"; null without an answer.
  static engine::Json ReadDevice();
  static engine::Json FindInTable();
  static float GetOffset(const char* key);

  static inline std::string deviceModel;
  static inline engine::Json frameConfig;
  static inline bool initedFrameConfig = false;
  bool fitted_ = false;
};

}  // namespace interface
