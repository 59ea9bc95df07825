/*
 * Counts down in fixed steps and starts over from `delay` at each activation; `Reset` replaces
 * `delay` too, so the new time also holds for later activations.
 */
#include "interface/followers/AutoDeactive.h"

#include "engine/World.h"

namespace interface {

void AutoDeactive::Describe(engine::TypeBuilder<AutoDeactive>& type) {
  type.Base<Component>();
  type.Fields<&AutoDeactive::delay>();
  type.Properties<&AutoDeactive::delay>();
  type.Methods<&AutoDeactive::Reset>();
}

void AutoDeactive::OnFixedStep() {
  remainTime_ -= engine::Service<engine::World>().GetTime().fixedDelta;
  if (remainTime_ <= 0) GetSceneObject().SetActive(false);
}

}  // namespace interface
