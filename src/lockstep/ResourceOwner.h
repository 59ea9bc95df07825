// Ends the effects that play on an object together with it.
#pragma once

#include "engine/SceneObject.h"

namespace lockstep {

class ResourceOwner : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ResourceOwner>& type) {
    type.Name("ResourceOwner").Base<Component>();
  }

  // Once each.
  void AddFX(engine::SceneObject& instance);
  void RemoveFX(const engine::SceneObject& instance);
  void ClearFXs();

  void OnDestroyed() override { ClearFXs(); }

 private:
  std::vector<engine::Ref<engine::SceneObject>> fxList;
};

}  // namespace lockstep
