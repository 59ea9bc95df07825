#include "interface/followers/AutoDeactive.h"

#include "engine/World.h"

void AutoDeactive::Describe(engine::TypeBuilder<AutoDeactive>& type) {
  type.Name("AutoDeactive").Base<Component>().Field("delay", &AutoDeactive::delay);
  type.Property("delay", &AutoDeactive::delay).Method("Reset", &AutoDeactive::Reset);
}

void AutoDeactive::OnFixedStep() {
  remainTime_ -= engine::World::Get().GetTime().fixed_delta;
  if (remainTime_ <= 0) GetSceneObject().SetActive(false);
}
