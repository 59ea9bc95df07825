// Moves a visual effect of the scene so that it always appears over a widget on the screen.
#pragma once

#include "engine/SceneObject.h"
#include "interface/toolkit/Plane.h"

namespace interface {

class UIFollowUIObject final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIFollowUIObject>& type);

  engine::Ref<engine::SceneObject> uiObject;
  Plane fxPlane;  // the plane in which the effect stays

  void OnFrame() override;
  // Forgets the widget, as the pooled object is reused for other effects.
  void OnDespawned(engine::ObjectPool&) override { uiObject = nullptr; }
};

}  // namespace interface
