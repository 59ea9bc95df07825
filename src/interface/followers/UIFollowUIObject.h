// Keeps an effect where it is seen over a widget.
#pragma once

#include "engine/SceneObject.h"
#include "interface/toolkit/Plane.h"

namespace interface {

class UIFollowUIObject final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIFollowUIObject>& type);

  engine::Ref<engine::SceneObject> uiObject;
  Plane fxPlane;  // on which the effect stays

  void OnFrame() override;
  // Its object is used again for other effects.
  void OnDespawned(engine::ObjectPool&) override { uiObject = nullptr; }
};

}  // namespace interface
