/*
 * Binds a collider to its shapes and pose, then detects movement by comparing the pose with the
 * last one recorded. IsMoved is only set here; the collision pass clears it.
 */
#include "collision/2d/ColliderProxy.h"

namespace Lockstep::Collision2D {

void ColliderProxy::Init(std::shared_ptr<const ColliderPrefab> p, std::shared_ptr<CTransform2D> trans) {
  Prefab = std::move(p);
  Transform2D = std::move(trans);
  bound_ = Prefab->GetBounds();
  prePos_ = Transform2D->pos;
  preDeg_ = Transform2D->deg;
  Id = autoIncId++;
}

void ColliderProxy::DoUpdate() {
  if (Transform2D->pos != prePos_) {
    prePos_ = Transform2D->pos;
    IsMoved = true;
  }
  if (LMath::Abs(Transform2D->deg - preDeg_) > DegGap) {
    preDeg_ = Transform2D->deg;
    IsMoved = true;
  }
}

}  // namespace Lockstep::Collision2D
