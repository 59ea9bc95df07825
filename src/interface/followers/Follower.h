// Keeps its object at the place of another one.
#pragma once

#include "engine/SceneObject.h"

namespace interface {

class Follower final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Follower>& type);

  engine::Ref<engine::Transform> target;
  engine::Vector3 offset;          // in the follower's own axes
  bool disableWithTarget = false;  // its object; nothing here switches it on again

  void ResetTarget(engine::Transform* newTarget);
  void ResetTarget(engine::Transform* newTarget, engine::Vector3 newOffset);

  void OnCreated() override { Follow(); }
  void OnFrame() override { Follow(); }

 private:
  void Follow();
};

}  // namespace interface
