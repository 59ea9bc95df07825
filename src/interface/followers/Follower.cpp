/*
 * Copies the target's position at creation, in each frame and at once when the target is replaced.
 * The follower's own rotation, not the target's, turns `offset`.
 */
#include "interface/followers/Follower.h"

namespace interface {

void Follower::Describe(engine::TypeBuilder<Follower>& type) {
  type.Base<Component>();
  type.Fields<&Follower::target, &Follower::offset, &Follower::disableWithTarget>();
}

void Follower::ResetTarget(engine::Transform* newTarget) {
  target = newTarget;
  Follow();
}

void Follower::ResetTarget(engine::Transform* newTarget, engine::Vector3 newOffset) {
  // Set first, because the other overload moves the object at once.
  offset = newOffset;
  ResetTarget(newTarget);
}

void Follower::Follow() {
  const bool isSeen = target && target->GetSceneObject().IsActiveInHierarchy();
  // `WasSet` tells a destroyed target from one that was never assigned, which must not deactivate
  // the object.
  if (disableWithTarget && target.WasSet() && !isSeen) return GetSceneObject().SetActive(false);
  if (!target) return;
  engine::Transform& own = GetTransform();
  const engine::Vector3 place = target->GetPosition() + own.GetRotation() * offset;
  if (own.GetPosition() != place) own.SetPosition(place);
}

}  // namespace interface
