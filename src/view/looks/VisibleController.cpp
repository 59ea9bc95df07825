/*
 * Pauses particle systems out of view; each controller checks just the systems on its own object,
 * in every fifth frame.
 */
#include "view/looks/VisibleController.h"

#include "engine/World.h"
#include "engine/scene/rendering/Graphics.h"

namespace battle {

void VisibleController::OnCreated() {
  for (engine::ParticleSystem* const system :
       GetSceneObject().GetComponentsInChildren<engine::ParticleSystem>(true)) {
    if (&system->GetSceneObject() == &GetSceneObject()) {
      own_.emplace_back(system);
    } else {
      // Objects further down can be reached from several controllers, so one that already has a
      // controller keeps it.
      system->GetSceneObject().GetOrAddComponent<VisibleController>();
    }
  }
}

void VisibleController::OnFrame() {
  // Do nothing in programs without graphics: there no particles count as visible.
  if (!engine::Graphics::current || engine::Service<engine::World>().GetTime().frame % 5 != 0) return;
  for (const auto& system : own_) {
    if (!system) continue;
    if (system->IsVisible()) {
      // Resumes paused systems only, so one that has stopped isn't started again.
      if (system->IsPaused()) system->Play();
    } else if (system->IsPlaying()) {
      system->Pause();
    }
  }
}

}  // namespace battle
