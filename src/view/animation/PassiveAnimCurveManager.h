// Curves for movements that a character doesn't make itself, such as being thrown. All scenes use the same
// curves.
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
    engine::Service<engine::World>().KeepAcrossScenes(GetTransform().GetRoot().GetSceneObject());
    Instance = this;
  }
};

}  // namespace battle
