// The top of an interface. It scales itself so that its active height, in the interface's own pixels, fills
// the screen of a camera with orthographicSize 1.
#pragma once

#include "engine/Component.h"
#include "engine/scene/rendering/ActiveList.h"

namespace engine::ui {

class Root final : public Component, public ActiveList<Root> {
 public:
  static void Describe(TypeBuilder<Root>& type);

  int32_t manualWidth = 1280;
  int32_t manualHeight = 720;
  // Whether `manualWidth` fills the width of the screen, and `manualHeight` its height. With both, the screen
  // shows at least both of them; with none, a pixel of the interface is a pixel of the screen.
  bool fitWidth = false;
  bool fitHeight = true;

  int32_t GetActiveHeight() const;
  // Number of interface pixels for one pixel of the screen.
  float GetPixelSizeAdjustment() const;
  // Adapts to the screen's present size, as each frame does too.
  void UpdateScale();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
};

}  // namespace engine::ui
