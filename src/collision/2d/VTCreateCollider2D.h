// Gives a scene object a 2D collider when its room is built. The room calls DoInit.
#pragma once

#include "collision/2d/ColliderProxy.h"

namespace collision {

class VTCreateCollider2D final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<VTCreateCollider2D>& type);

  // Creates the collider at the object's pose. Does nothing without ColliderDataMono.
  void DoInit();

  std::shared_ptr<Lockstep::Collision2D::ColliderProxy> colliderProxy;
  Lockstep::Collision2D::CTransform2D transform2D;
};

}  // namespace collision
