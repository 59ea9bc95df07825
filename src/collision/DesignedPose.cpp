#include "collision/DesignedPose.h"

#include <algorithm>
#include <cmath>

#include "collision/SimulatedPose.h"
#include "engine/ObjectPool.h"

namespace Lockstep::Collision {

void DesignedPose::Keep(engine::SceneObject& root) {
  root.GetOrAddComponent<DesignedPose>().Keep();
  if (root.GetComponent<engine::ObjectPool>()) return;
  for (const engine::Transform* const child : root.GetTransform().GetChildren()) {
    Keep(child->GetSceneObject());
  }
}

void DesignedPose::Keep() {
  const engine::Transform& object = GetTransform();
  isKept_ = true;
  parent_ = object.GetParent();
  position_ = object.GetLocalPosition();
  rotation_ = object.GetLocalRotation();
  scale_ = object.GetLocalScale();
}

void DesignedPose::Restore(const engine::SceneObject& root) {
  engine::Transform& object = root.GetTransform();
  if (const DesignedPose* const designed = Of(object)) {
    object.SetLocalPosition(designed->position_);
    object.SetLocalRotation(designed->rotation_);
    object.SetLocalScale(designed->scale_);
  }
  for (const engine::Transform* const child : object.GetChildren()) Restore(child->GetSceneObject());
}

void DesignedPose::Follow(const engine::Transform& object, const engine::ScriptedPose& pose) {
  if (Of(object)) object.GetComponent<DesignedPose>()->Take(pose);
}

void DesignedPose::Take(const engine::ScriptedPose& pose) {
  scale_ = pose.scale.value_or(scale_) * pose.growth.value_or(1);
  if (pose.turn) rotation_ = rotation_ * *pose.turn;
  if (pose.inWorld || pose.target) return TakeInWorld(pose);
  position_ = pose.position.value_or(position_);
  rotation_ = pose.rotation.value_or(rotation_);
}

// Not as the engine has it, which knows only where the parent is drawn.
void DesignedPose::TakeInWorld(const engine::ScriptedPose& pose) {
  engine::Matrix above;
  engine::Quaternion turnAbove;
  if (parent_) {
    const SimulatedPose parent(*parent_);
    above = parent.GetLocalToWorld();
    turnAbove = parent.GetFloatRotation();
  }
  if (pose.position) {
    const engine::Vector3 local = above.Inverse().Point(*pose.position);
    // A parent scaled to 0 has no inverse.
    if (std::isfinite(local.x) && std::isfinite(local.y) && std::isfinite(local.z)) position_ = local;
  }
  std::optional<engine::Quaternion> rotation = pose.rotation;
  if (pose.target) rotation = engine::Quaternion::LookRotation(*pose.target - above.Point(position_));
  if (rotation) rotation_ = turnAbove.Inverse() * *rotation;
}

const DesignedPose* DesignedPose::Of(const engine::Transform& object) {
  const auto* const pose = object.GetComponent<DesignedPose>();
  return pose && pose->isKept_ && pose->parent_ == object.GetParent() ? pose : nullptr;
}

bool DesignedPose::BelongsToStage(const engine::SceneObject& object) {
  const auto* const pose = object.GetComponent<DesignedPose>();
  return pose && pose->isKept_;
}

std::vector<engine::Transform*> DesignedPose::GetPlaces(const engine::Transform& parent) {
  const auto children = parent.GetChildren();
  std::vector<engine::Transform*> places(children.begin(), children.end());
  std::erase_if(places, [](const engine::Transform* child) { return !IsPlace(*child); });
  return places;
}

bool DesignedPose::IsPlace(const engine::Transform& child) {
  return Of(child) || !child.GetParent() || !Of(*child.GetParent());
}

}  // namespace Lockstep::Collision
