/*
 * Puts the collider layer's types into the engine's registry in a single call.
 */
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
  // ColliderInfo has no entry here, because VTColliderProxy::Describe adds it itself, together
  // with VTTransform. A type that is used only as a field can be added in the same way by its
  // owner.
  engine::AddTypes<VTTransform, VTColliderProxy, ColliderProxy, collision::ColliderDataController,
                   VTSyncConfig, collision::VTCreateCollider2D, Collision2D::ColliderDataMono,
                   Collision2D::ColliderProxyMono, collision::TestQuadTree, collision::TestRigidbody,
                   collision::RandomMove>();
}

}  // namespace Lockstep::Collision
