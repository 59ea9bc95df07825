#include "collision/DesignedPose.h"

#include <algorithm>

namespace Lockstep::Collision {

void DesignedPose::Keep(engine::SceneObject& root) {
  for (const engine::Transform* const object : root.GetComponentsInChildren<engine::Transform>(true)) {
    object->GetSceneObject().GetOrAddComponent<DesignedPose>().Keep();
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

const DesignedPose* DesignedPose::Of(const engine::Transform& object) {
  const auto* const pose = object.GetComponent<DesignedPose>();
  return pose && pose->isKept_ && pose->parent_ == object.GetParent() ? pose : nullptr;
}

std::vector<engine::Transform*> DesignedPose::GetPlaces(const engine::Transform& parent) {
  const auto children = parent.GetChildren();
  std::vector<engine::Transform*> places(children.begin(), children.end());
  if (Of(parent)) std::erase_if(places, [](const engine::Transform* child) { return !Of(*child); });
  return places;
}

}  // namespace Lockstep::Collision
