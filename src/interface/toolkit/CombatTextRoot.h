// Marks the object below which the battle's numbers and other floating widgets are created.
#pragma once

#include "engine/SceneObject.h"

namespace interface {

class CombatTextRoot final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CombatTextRoot>& type) {
    type.Base<engine::Component>().StaticProperties<&go>();
  }
  static inline engine::Ref<engine::SceneObject> go;
  void OnCreated() override { go = &GetSceneObject(); }
};

}  // namespace interface
