#include "interface/followers/AutoDeactive.h"

#include "engine/World.h"

void AutoDeactive::Describe(engine::TypeBuilder<AutoDeactive>& type) {
  type.Name("AutoDeactive").Base<Component>();
  type.Fields<&AutoDeactive::delay>();
  type.Properties<&AutoDeactive::delay>();
  type.Methods<&AutoDeactive::Reset>();
}

void AutoDeactive::OnFixedStep() {
  remainTime_ -= engine::World::Get().GetTime().fixed_delta;
  if (remainTime_ <= 0) GetSceneObject().SetActive(false);
}
