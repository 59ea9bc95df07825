// Small components that scenes and scripts put on objects.
#pragma once

#include "engine/Component.h"
#include "engine/SceneObject.h"
#include "engine/Value.h"

namespace battle {

// Lets designers switch an object on or off by scene events.
class ActivitionHandler final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ActivitionHandler>& type) {
    type.Base<Component>();
    type.Methods<&ActivitionHandler::Activate, &ActivitionHandler::Deactivate>();
  }
  void Activate() { GetSceneObject().SetActive(true); }
  void Deactivate() { GetSceneObject().SetActive(false); }
};

// A value that scripts attach to an object.
class ExtraInfo final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ExtraInfo>& type) {
    type.Base<Component>().Properties<&ExtraInfo::info>();
  }
  void OnDestroyed() override { info = {}; }
  engine::Value info;
};

}  // namespace battle
