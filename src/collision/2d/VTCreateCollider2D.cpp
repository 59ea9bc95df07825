/*
 * Copies the object's position and y angle into a 2D transform and creates a collider proxy from
 * the object at that position.
 */
#include "collision/2d/VTCreateCollider2D.h"

#include "collision/2d/ColliderDataMono.h"
#include "collision/2d/CollisionSystem.h"

namespace collision {

void VTCreateCollider2D::Describe(engine::TypeBuilder<VTCreateCollider2D>& type) {
  engine::Registry::Add<Lockstep::Collision2D::ColliderDataMono>();
  type.Base<Component>();
}

void VTCreateCollider2D::DoInit() {
  // Must come first, because the proxy is created from transform2D.pos.
  transform2D.Pos3(Lockstep::Math::LMathExtension::ToLVector3(GetTransform().GetPosition()));
  transform2D.deg = GetTransform().GetEulerAngles().y;
  colliderProxy =
      Lockstep::Collision2D::CollisionSystem::CreateColliderProxy(GetSceneObject(), transform2D.pos, 1);
}

}  // namespace collision
