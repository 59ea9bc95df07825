// Keeps its object at another object's position.
#pragma once

#include "engine/SceneObject.h"

namespace interface {

class Follower final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Follower>& type);

  engine::Ref<engine::Transform> target;
  engine::Vector3 offset;  // in the follower's local coordinates
  // Deactivates its object when the target is deactivated or destroyed, but never activates it again.
  bool disableWithTarget = false;

  void ResetTarget(engine::Transform* newTarget);
  void ResetTarget(engine::Transform* newTarget, engine::Vector3 newOffset);

  void OnCreated() override { Follow(); }
  void OnFrame() override { Follow(); }

 private:
  void Follow();
};

}  // namespace interface
