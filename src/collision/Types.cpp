#include "collision/Types.h"

#include "collision/2d/ColliderDataMono.h"
#include "collision/2d/ColliderProxyMono.h"
#include "collision/2d/RandomMove.h"
#include "collision/2d/TestQuadTree.h"
#include "collision/2d/TestRigidbody.h"
#include "collision/2d/VTCreateCollider2D.h"
#include "collision/ColliderData.h"
#include "collision/ColliderProxy.h"
#include "collision/VTColliderProxy.h"
#include "collision/VTSyncConfig.h"

namespace Lockstep::Collision {

void RegisterTypes() {
  using engine::Registry;
  Registry::Add<VTTransform>();
  Registry::Add<VTColliderProxy>();
  Registry::Add<ColliderProxy>();
  Registry::Add<collision::ColliderDataController>();
  Registry::Add<VTSyncConfig>();
  Registry::Add<collision::VTCreateCollider2D>();
  Registry::Add<Collision2D::ColliderDataMono>();
  Registry::Add<Collision2D::ColliderProxyMono>();
  Registry::Add<collision::TestQuadTree>();
  Registry::Add<collision::TestRigidbody>();
  Registry::Add<collision::RandomMove>();
}

}  // namespace Lockstep::Collision
