/*
 * Records local poses in a component on each object and serves them in place of the drawn ones.
 * Keep fills the records of a whole stage, KeepUnmoved adds single objects, and Set changes a
 * record without moving the transform. Poses are read through Of, which ignores a record while the
 * object hangs below another parent than the one the pose relates to. The parent in home_ is left
 * alone by Set and helps decide which children are places.
 */
#include "collision/DesignedPose.h"

#include <algorithm>

#include "engine/ObjectPool.h"

namespace Lockstep::Collision {

void DesignedPose::Keep(engine::SceneObject& root) {
  auto& pose = root.GetOrAddComponent<DesignedPose>();
  pose.Keep();
  pose.isOfStage_ = true;
  // The pool itself is already marked as part of the stage here; only what hangs below it is
  // skipped.
  if (root.GetComponent<engine::ObjectPool>()) return;
  for (const engine::Transform* const child : root.GetTransform().GetChildren()) {
    Keep(child->GetSceneObject());
  }
}

void DesignedPose::KeepUnmoved(engine::SceneObject& object) {
  auto& pose = object.GetOrAddComponent<DesignedPose>();
  // A second call must not replace the first pose, as animations may have moved the object since.
  // isOfStage_ stays as it was, so a new object doesn't become part of the stage.
  if (!pose.isKept_) pose.Keep();
}

void DesignedPose::Keep() {
  const engine::Transform& object = GetTransform();
  isKept_ = true;
  home_ = parent_ = object.GetParent();
  pose_ = engine::LocalPose::Of(object);
}

void DesignedPose::Restore(const engine::SceneObject& root) {
  engine::Transform& object = root.GetTransform();
  // An object below a foreign parent stays where it is, but the walk still goes on to its
  // children.
  if (const DesignedPose* const designed = Of(object)) {
    object.SetLocalPosition(designed->pose_.position);
    object.SetLocalRotation(designed->pose_.rotation);
    object.SetLocalScale(designed->pose_.scale);
  }
  for (const engine::Transform* const child : object.GetChildren()) Restore(child->GetSceneObject());
}

engine::LocalPose DesignedPose::GetLocal(const engine::Transform& object) {
  const DesignedPose* const designed = Of(object);
  return designed ? designed->pose_ : engine::LocalPose::Of(object);
}

void DesignedPose::Set(const engine::Transform& object, const engine::LocalPose& pose) {
  if (DesignedPose* const designed = Of(object)) designed->pose_ = pose;
}

void DesignedPose::Set(const engine::Transform& object, engine::Transform* parent,
                       const engine::LocalPose& pose) {
  // Doesn't use Of, which would reject the record if the object already hangs below its new
  // parent.
  auto* const designed = object.GetComponent<DesignedPose>();
  if (!designed || !designed->isKept_) return;
  designed->parent_ = parent;
  designed->pose_ = pose;
}

DesignedPose* DesignedPose::Of(const engine::Transform& object) {
  auto* const pose = object.GetComponent<DesignedPose>();
  return pose && pose->isKept_ && pose->parent_ == object.GetParent() ? pose : nullptr;
}

bool DesignedPose::IsAtHome(const engine::Transform& object) {
  const auto* const pose = object.GetComponent<DesignedPose>();
  return pose && pose->isOfStage_ && pose->home_ == object.GetParent();
}

bool DesignedPose::BelongsToStage(const engine::SceneObject& object) {
  const auto* const pose = object.GetComponent<DesignedPose>();
  return pose && pose->isOfStage_;
}

std::vector<engine::Transform*> DesignedPose::GetPlaces(const engine::Transform& parent) {
  const auto children = parent.GetChildren();
  std::vector<engine::Transform*> places(children.begin(), children.end());
  std::erase_if(places, [](const engine::Transform* child) { return !IsPlace(*child); });
  return places;
}

bool DesignedPose::IsPlace(const engine::Transform& child) {
  // Children of a pool that Keep skipped fail here: they have no home, and their parent belongs to
  // the stage.
  return IsAtHome(child) || !child.GetParent() || !BelongsToStage(child.GetParent()->GetSceneObject());
}

}  // namespace Lockstep::Collision
