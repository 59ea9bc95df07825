// Curves for movements that are done to a character, such as being thrown. Shared by all scenes.
#pragma once

#include "engine/World.h"
#include "lockstep/objects/AnimCurveManager.h"

namespace battle {

class PassiveAnimCurveManager final : public AnimCurveManager {
 public:
  static void Describe(engine::TypeBuilder<PassiveAnimCurveManager>& type) { type.Base<AnimCurveManager>(); }
  static inline engine::Ref<PassiveAnimCurveManager> Instance;

  void OnCreated() override {
    AnimCurveManager::OnCreated();
    engine::World::Get().KeepAcrossScenes(GetTransform().GetRoot().GetSceneObject());
    Instance = this;
  }
};

}  // namespace battle
