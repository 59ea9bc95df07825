// Finds its target by a path in the scene, and follows a point that it adds there.
#pragma once

#include "interface/followers/UIFollowTarget.h"

namespace interface {

class UIFollowTargetEx final : public UIFollowTarget {
 public:
  static void Describe(engine::TypeBuilder<UIFollowTargetEx>& type);

  std::string targetPath;
  // Offset of the followed point from the found object. Independent of `UIFollowTarget::offset`, which is in
  // pixels.
  engine::Vector3 offset{0, 4, 0};
  engine::Ref<engine::SceneObject> pivot;

  bool BindTarget();

  void OnStarted() override;
  void OnLateFrame() override;
  void OnDestroyed() override;
};

}  // namespace interface
