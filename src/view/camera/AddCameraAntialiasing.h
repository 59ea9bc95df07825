// Adds antialiasing to the camera that shows a hero in the interface. The name of its object's
// great-grandparent tells where the camera is used. Templates get their parents late, so the component waits
// for them.
#pragma once

#include "engine/World.h"
#include "view/screen/Antialiasing.h"

namespace battle {

class AddCameraAntialiasing final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AddCameraAntialiasing>& type) { type.Base<Component>(); }

  void OnFrame() override {
    const engine::Transform* place = &GetTransform();
    for (int32_t i = 0; i < 3 && place; ++i) place = place->GetParent();
    if (!place) return;
    if (place->GetSceneObject().GetName() == "UIHero(Clone)") {
      if (GetComponent<Antialiasing>()) return;
      GetSceneObject().AddComponent<Antialiasing>();
    }
    engine::Service<engine::World>().Destroy(*this);
  }
};

}  // namespace battle
