/*
 * Places a character's shadow and sizes it from the body radius.
 */
#include "view/looks/Shadow.h"

#include "battle/fighters/Character.h"

namespace battle {

void Shadow::Setup(Character& owner, engine::Vector3 offset, float baseScale) {
  const float r = owner.bodyRadius;
  const float cube = r * r * r;
  // Radius 1 gives (1 - 1/2) * 5 = 2.5 times `baseScale`. Radius 0 would shrink the shadow to
  // nothing, so it uses `baseScale` itself.
  const float scale = r > 0 ? (r - cube / (cube + 1)) * 5 * baseScale : baseScale;
  engine::Transform& transform = GetTransform();
  transform.SetLocalScale({scale, 1, scale});
  transform.SetPosition(owner.GetTransform().GetPosition() + transform.GetLocalToWorld().Direction(offset));
}

}  // namespace battle
