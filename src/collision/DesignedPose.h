// Keeps where an object stood when its stage began or before it was animated, or where ticks have put it
// since. Animations and pages may move an object without a VTTransform, on each device differently, so ticks
// must not read where it is drawn.
#pragma once

#include "engine/SceneObject.h"
#include "engine/ScriptedPose.h"

namespace Lockstep::Collision {

class DesignedPose final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<DesignedPose>& type) { type.Base<Component>(); }

  // Keeps the present poses of `root` and everything below it, except for the copies in pools.
  static void Keep(engine::SceneObject& root);
  // Keeps the present pose of an object that is newer than its stage. Call it before animations move it.
  static void KeepUnmoved(engine::SceneObject& object);
  // Draws `root` and everything below it again where `Keep` found them, as animations may have moved them.
  static void Restore(const engine::SceneObject& root);
  // False for an object that pages have given another parent.
  static bool IsKept(const engine::Transform& object) { return Of(object) != nullptr; }
  // The kept pose of an object below its parent, or else the drawn one.
  static engine::LocalPose GetLocal(const engine::Transform& object);
  // Call them when an object was placed on all devices alike. Objects that aren't kept stay so.
  static void Set(const engine::Transform& object, const engine::LocalPose& pose);
  static void Set(const engine::Transform& object, engine::Transform* parent, const engine::LocalPose& pose);
  // Whether the object stood there when its stage began, wherever it is now. False for what pages, effects
  // and scripts have added.
  static bool BelongsToStage(const engine::SceneObject& object);
  // False for a child that pages or scripts have hung below an object of the stage.
  static bool IsPlace(const engine::Transform& child);
  // The children for which `IsPlace` is true. All children of an object that is newer than its stage.
  static std::vector<engine::Transform*> GetPlaces(const engine::Transform& parent);

 private:
  void Keep();
  // Null for an object without a kept pose below its present parent.
  static DesignedPose* Of(const engine::Transform& object);
  static bool IsAtHome(const engine::Transform& object);

  // Both are false in copies of the object.
  bool isKept_ = false;
  bool isOfStage_ = false;
  engine::Ref<engine::Transform> home_;    // the parent when the pose was kept
  engine::Ref<engine::Transform> parent_;  // to which `pose_` relates
  engine::LocalPose pose_;
};

}  // namespace Lockstep::Collision
