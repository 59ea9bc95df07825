// The top of an interface. It scales the interface so that a camera with orthographicSize 1 shows as many
// interface pixels from bottom to top as `GetActiveHeight` returns.
#pragma once

#include "engine/Component.h"
#include "engine/scene/rendering/ActiveList.h"

namespace engine::ui {

class Root final : public Component, public ActiveList<Root> {
 public:
  static void Describe(TypeBuilder<Root>& type);

  int32_t manualWidth = 1280;
  int32_t manualHeight = 720;
  // Whether `manualWidth` pixels of the interface fill the width of the screen, and `manualHeight` pixels its
  // height. If both are set, the screen shows at least that many in both directions. If none is set, a pixel
  // of the interface is a pixel of the screen.
  bool fitWidth = false;
  bool fitHeight = true;

  int32_t GetActiveHeight() const;  // height of the screen in interface pixels
  // Number of interface pixels for one pixel of the screen.
  float GetPixelSizeAdjustment() const;
  // Adapts the scale to the present size of the screen. Each frame does the same.
  void UpdateScale();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
};

}  // namespace engine::ui
