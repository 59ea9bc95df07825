/*
 * Fits an interface to the screen through one number, the active height in interface pixels.
 * UpdateScale turns it into the scale of the object, on enabling and in each frame, so a new
 * screen size or setting takes effect by itself.
 */
#include "engine/ui/Root.h"

#include <cmath>

#include "engine/SceneObject.h"
#include "engine/Screen.h"
#include "engine/Service.h"

namespace engine::ui {

void Root::Describe(TypeBuilder<Root>& type) {
  type.In("Engine.UI").Base<Component>();
  type.Fields<&Root::manualWidth, &Root::manualHeight, &Root::fitWidth, &Root::fitHeight>();
  type.Properties<&Root::manualWidth, &Root::manualHeight>();
  type.Property("activeHeight", &Root::GetActiveHeight);
  type.Property("pixelSizeAdjustment", &Root::GetPixelSizeAdjustment);
}

int32_t Root::GetActiveHeight() const {
  const auto& screen = Service<Screen>();
  // Without a screen size the aspect cannot be computed, so a fitted interface falls back to
  // manualHeight.
  if (screen.width <= 0 || screen.height <= 0 || (!fitWidth && !fitHeight)) {
    return std::max(fitWidth || fitHeight ? manualHeight : screen.height, 1);
  }
  const float aspect = static_cast<float>(screen.width) / static_cast<float>(screen.height);
  // A square screen needs a height of 1280 to show a manualWidth of 1280. With both fits the
  // larger of 1280 and 720 wins, so that neither direction shows too little.
  const auto forWidth = static_cast<int32_t>(std::lround(static_cast<float>(manualWidth) / aspect));
  const int32_t height = fitWidth && fitHeight ? std::max(forWidth, manualHeight)
                         : fitWidth            ? forWidth
                                               : manualHeight;
  // At least 1, as UpdateScale divides by it.
  return std::max(height, 1);
}

float Root::GetPixelSizeAdjustment() const {
  const int32_t height = Service<Screen>().height;
  return height > 0 ? static_cast<float>(GetActiveHeight()) / static_cast<float>(height) : 1;
}

void Root::UpdateScale() {
  const float scale = 2.0f / static_cast<float>(GetActiveHeight());
  // Set the scale only when it differs, as a changed pose makes all objects below update.
  if (GetTransform().GetLocalScale().x != scale) GetTransform().SetLocalScale({scale, scale, scale});
}

void Root::OnEnabled() {
  Join(*this);
  UpdateScale();
}
void Root::OnDisabled() {
  Leave();
}
void Root::OnFrame() {
  UpdateScale();
}

}  // namespace engine::ui
