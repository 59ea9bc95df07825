// Keeps where an object stood when its stage began, or where ticks have put it since. Animations and pages
// may move an object without a VTTransform, on each device differently, so ticks must not read where it is
// drawn.
#pragma once

#include "engine/SceneObject.h"
#include "engine/ScriptedPose.h"

namespace Lockstep::Collision {

class DesignedPose final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<DesignedPose>& type) { type.Base<Component>(); }

  // Keeps the present poses of `root` and everything below it, except for the copies in pools.
  static void Keep(engine::SceneObject& root);
  // Draws `root` and everything below it again where `Keep` found them, as animations may have moved them.
  static void Restore(const engine::SceneObject& root);
  // Call it when a script has placed an object on all devices alike. Objects that aren't kept stay so.
  static void Follow(const engine::Transform& object, const engine::ScriptedPose& pose);
  // Null for an object that is newer than its stage or has got another parent.
  static const DesignedPose* Of(const engine::Transform& object);
  // Whether the object stood there when its stage began, wherever it is now. False for what pages, effects
  // and scripts have added.
  static bool BelongsToStage(const engine::SceneObject& object);
  // False for a child that pages or scripts have hung below an object of the stage.
  static bool IsPlace(const engine::Transform& child);
  // The children for which `IsPlace` is true. All children of an object that is newer than its stage.
  static std::vector<engine::Transform*> GetPlaces(const engine::Transform& parent);

  const engine::Vector3& GetLocalPosition() const { return position_; }
  const engine::Quaternion& GetLocalRotation() const { return rotation_; }
  const engine::Vector3& GetLocalScale() const { return scale_; }

 private:
  void Keep();
  void Take(const engine::ScriptedPose& pose);
  void TakeInWorld(const engine::ScriptedPose& pose);

  bool isKept_ = false;  // false in copies of the object
  engine::Ref<engine::Transform> parent_;
  engine::Vector3 position_;
  engine::Quaternion rotation_;
  engine::Vector3 scale_;
};

}  // namespace Lockstep::Collision
