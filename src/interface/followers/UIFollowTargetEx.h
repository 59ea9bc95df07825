// Finds its target by a path in the scene, adds a child object to that target, and follows the child.
#pragma once

#include "interface/followers/UIFollowTarget.h"

namespace interface {

class UIFollowTargetEx final : public UIFollowTarget {
 public:
  static void Describe(engine::TypeBuilder<UIFollowTargetEx>& type);

  std::string targetPath;
  // Position of `pivot`, which the widget follows, relative to the object at `targetPath`. On the screen,
  // `UIFollowTarget::offset` is added, in pixels.
  engine::Vector3 offset{0, 4, 0};
  engine::Ref<engine::SceneObject> pivot;

  bool BindTarget();

  void OnStarted() override;
  void OnLateFrame() override;
  void OnDestroyed() override;
};

}  // namespace interface
