// Finds what it follows by a path in the scene, and hangs a point of its own there.
#pragma once

#include "interface/followers/UIFollowTarget.h"

namespace interface {

class UIFollowTargetEx final : public UIFollowTarget {
 public:
  static void Describe(engine::TypeBuilder<UIFollowTargetEx>& type);

  std::string targetPath;
  engine::Vector3 offset{0, 4, 0};  // of that point, in the world; the widget's own stays as it is
  engine::Ref<engine::SceneObject> pivot;

  bool BindTarget();

  void OnStarted() override;
  void OnLateFrame() override;
  void OnDestroyed() override;
};

}  // namespace interface
