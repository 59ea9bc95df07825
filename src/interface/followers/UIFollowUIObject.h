// Moves a visual effect of the scene so that it always appears over a widget on the screen.
#pragma once

#include "engine/SceneObject.h"
#include "interface/toolkit/Plane.h"

namespace interface {

class UIFollowUIObject final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIFollowUIObject>& type);

  engine::Ref<engine::SceneObject> uiObject;
  Plane fxPlane;  // the effect only moves within this plane

  void OnFrame() override;
};

}  // namespace interface
