/*
 * Drives a material's dissolve progress from the time since the component started.
 */
#include "view/scene/DissolveDelay.h"

#include "engine/World.h"
#include "engine/base/Log.h"

namespace battle {

void DissolveDelay::OnStarted() {
  startTime_ = engine::Service<engine::World>().GetTime().now;
  auto* const renderer = GetComponent<engine::Renderer>();
  if (!renderer) return engine::Log::Warning("not found renderer");
  mat_ = renderer->GetMaterial();
}

void DissolveDelay::OnFrame() {
  const auto burning =
      static_cast<float>(engine::Service<engine::World>().GetTime().now - startTime_) - delay;
  if (mat_ && burning >= 0) {
    // With delay 2 and duration 4, 5 seconds after the start give 3 / 4 = 0.75. A duration of 0
    // jumps to 1.
    mat_->SetFloat("_Progress", duration > 0 ? engine::Clamp01(burning / duration) : 1);
  }
}

}  // namespace battle
