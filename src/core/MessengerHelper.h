// Keeps its scene object alive when scenes change.
#pragma once

#include "engine/World.h"

namespace core {

class MessengerHelper final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<MessengerHelper>& type) { type.Base<Component>(); }
  void OnCreated() override {
    engine::Service<engine::World>().KeepAcrossScenes(GetTransform().GetRoot().GetSceneObject());
  }
};

}  // namespace core
