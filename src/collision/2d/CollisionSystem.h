// The 2D collision world: a quadtree for each layer. Colliders of one layer never touch each other. A
// collider that moves searches for contacts only on the layers that DoStart has listed for its own layer.
//
// World order is the order in which colliders were added, except that a new one takes the place freed last.
// A pass reports
//   - first, for each collider that moved since the last pass, in world order, its contacts: Enter, or Stay
//     if the last pass reported the contact too;
//   - then the remaining contacts of the last pass: Stay or Exit.
// If both colliders have moved, their contact is reported twice when each layer searches the other.
//
// Listeners may add and remove colliders. A removed collider reports nothing more, and its contacts end
// without an Exit. An exception in a listener is logged and ends only that call.
#pragma once

#include <functional>

#include "collision/2d/BoundsQuadTree.h"
#include "collision/PairSet.h"

namespace engine {
class SceneObject;
}

namespace Lockstep::Collision2D {

class CollisionSystem {
 public:
  using FuncGlobalOnTriggerEvent = engine::Delegate<void(ColliderProxy&, ColliderProxy&, ECollisionEvent)>;
  using FuncCollision = std::function<void(ColliderProxy&)>;

  CollisionSystem() = default;
  CollisionSystem(const CollisionSystem&) = delete;
  CollisionSystem& operator=(const CollisionSystem&) = delete;

  // Size and centre of each layer's tree; set them before DoStart.
  LFloat worldSize{150};
  LFloat minNodeSize{1};
  LFloat loosenessval = LFloat::FromRaw(1250);
  LVector3 pos;

  // Raised for every contact before the colliders' own events, also for static colliders.
  FuncGlobalOnTriggerEvent funcGlobalOnTriggerEvent;

  // Creates one layer for each list. The list names the layers in which the layer's moving colliders search
  // for contacts, in order.
  void DoStart(std::vector<std::vector<int32_t>> interestingMasks);

  // Adds the collider to the layer `LayerType`. Logs an error and does nothing if it is in a world already.
  void AddCollider(const std::shared_ptr<ColliderProxy>& collider);
  void RemoveCollider(ColliderProxy& collider);
  // Null without such a collider.
  ColliderProxy* GetCollider(int32_t id);
  const BoundsQuadTree* GetBoundTree(int32_t layer) const;

  // Runs a collision pass.
  void DoUpdate();

  // Finds the nearest bounds hit within maxDistance. Without a hit `t` is maxDistance and `id` is INT32_MAX.
  bool Raycast(int32_t layerType, const Ray2D& checkRay, LFloat& t, int32_t& id,
               LFloat maxDistance = LFloat::MaxValue) const;
  // Calls `callback` for each collider of the layer, static ones too, that overlaps a box or a circle. The
  // box has the half extents `size` and the up axis `forward`.
  void QueryRegion(int32_t layerType, LVector2 center, LVector2 size, LVector2 forward,
                   const FuncCollision& callback);
  void QueryRegion(int32_t layerType, LVector2 center, LFloat radius, const FuncCollision& callback);

  // Calls the matching OnLPTrigger function of a derived proxy. The collision pass itself only raises events.
  static void TriggerEvent(ColliderProxy& a, ColliderProxy& other, ECollisionEvent type);

  // Create a collider from the object's ColliderDataMono, without adding it to a world. Log an error and
  // return null without that component.
  static std::shared_ptr<ColliderPrefab> CreateColliderPrefab(const engine::SceneObject& fab);
  static std::shared_ptr<ColliderProxy> CreateColliderProxy(
      const engine::SceneObject& go, LVector2 place, int32_t layerType,
      ColliderProxy::FuncOnTriggerEvent funcGlobalOnTrigger = {});

 private:
  using ProxyPtr = std::shared_ptr<ColliderProxy>;

  // Throws for an unknown layer.
  BoundsQuadTree& TreeOf(int32_t layer) { return boundsTrees_.at(static_cast<size_t>(layer)); }
  // Calls visit(collider) for the layer's colliders whose bounds overlap `region`; `visit` may change the
  // world.
  template <class F>
  void ForEachNear(int32_t layer, const LRect& region, F&& visit);

  void CollectMoved();
  void FindContacts(const ProxyPtr& a);
  void OnQuadTreeCollision(ColliderProxy& a, ColliderProxy& b);
  void TestOldPairs();
  void NotifyCollisionEvent(ColliderProxy& a, ColliderProxy& b, ECollisionEvent type);

  // Colliders in the order in which their contacts are reported ("world order" above). Declared before the
  // trees, which point to the proxies and must be destroyed first.
  Collision::SlotTable<int32_t, ProxyPtr> id2Proxy_;
  std::vector<BoundsQuadTree> boundsTrees_;
  std::vector<std::vector<int32_t>> interestingMasks_;

  // Each contact is stored as (id of the moved collider << 32) + id of the other one.
  Collision::PairSet curPairs_, prePairs_;
  // Ids of the colliders that moved.
  std::vector<int32_t> tempLst_;
  // Reused to avoid allocations.
  std::vector<int32_t> near_;
};

}  // namespace Lockstep::Collision2D
