// Keeps where an object stood when its stage began. Animations and scripts may move an object without a
// VTTransform later, on each device differently, so ticks must not read where it is drawn.
#pragma once

#include "engine/SceneObject.h"

namespace Lockstep::Collision {

class DesignedPose final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<DesignedPose>& type) { type.Base<Component>(); }

  // Keeps the present poses of `root` and everything below it.
  static void Keep(engine::SceneObject& root);
  // Null for an object that is newer than its stage or has got another parent.
  static const DesignedPose* Of(const engine::Transform& object);
  // The children that belong to the stage, without what pages and scripts have hung there since. All children
  // of an object that is newer than its stage.
  static std::vector<engine::Transform*> GetPlaces(const engine::Transform& parent);

  const engine::Vector3& GetLocalPosition() const { return position_; }
  const engine::Quaternion& GetLocalRotation() const { return rotation_; }
  const engine::Vector3& GetLocalScale() const { return scale_; }

 private:
  void Keep();

  bool isKept_ = false;  // false in copies of the object
  engine::Ref<engine::Transform> parent_;
  engine::Vector3 position_;
  engine::Quaternion rotation_;
  engine::Vector3 scale_;
};

}  // namespace Lockstep::Collision
