// The 2D collision world: a quadtree for each layer. A layer never meets itself, and its moving colliders
// look for others only on the layers it is interested in.
//
// A pass reports, in this order,
//   - for each collider that moved since the last one, in the order of the world, its contacts: Enter, or
//   Stay
//     when the pass before reported it;
//   - then the other contacts of the pass before: Stay or Exit.
// The order of the world is that in which colliders came, but a new one takes the place that was freed last.
// Two that both moved report their contact twice when their layers look at each other.
//
// Listeners may add and remove colliders: one that is removed reports nothing more, and its contacts end
// without an Exit. An error in a listener is logged and ends that one call.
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

  // Of each layer's tree; set before DoStart.
  LFloat worldSize{150};
  LFloat minNodeSize{1};
  LFloat loosenessval = LFloat::FromRaw(1250);
  LVector3 pos;

  // Hears of every contact before the colliders do, those of static ones too.
  FuncGlobalOnTriggerEvent funcGlobalOnTriggerEvent;

  // One layer for each list: the layers, in order, on which its moving colliders look for others.
  void DoStart(std::vector<std::vector<int32_t>> interestingMasks);

  // On the layer that it names. One that is in a world already is refused with an error in the log.
  void AddCollider(const std::shared_ptr<ColliderProxy>& collider);
  void RemoveCollider(ColliderProxy& collider);
  // Null when there is none.
  ColliderProxy* GetCollider(int32_t id);
  const BoundsQuadTree* GetBoundTree(int32_t layer) const;

  // The pass.
  void DoUpdate();

  // The nearest bounds hit within maxDistance; else `t` is maxDistance and `id` the largest number.
  bool Raycast(int32_t layerType, const Ray2D& checkRay, LFloat& t, int32_t& id,
               LFloat maxDistance = LFloat::MaxValue) const;
  // Calls back for each collider of the layer, static or not, that overlaps a box of the half extents `size`
  // with the up axis `forward`, or a circle.
  void QueryRegion(int32_t layerType, LVector2 center, LVector2 size, LVector2 forward,
                   const FuncCollision& callback);
  void QueryRegion(int32_t layerType, LVector2 center, LFloat radius, const FuncCollision& callback);

  // Calls the matching operation of a derived proxy; the pass itself only tells listeners.
  static void TriggerEvent(ColliderProxy& a, ColliderProxy& other, ECollisionEvent type);

  // From an object's ColliderDataMono, in no world yet; null, with an error in the log, without one.
  static std::shared_ptr<ColliderPrefab> CreateColliderPrefab(const engine::SceneObject& fab);
  static std::shared_ptr<ColliderProxy> CreateColliderProxy(
      const engine::SceneObject& go, LVector2 place, int32_t layerType,
      ColliderProxy::FuncOnTriggerEvent funcGlobalOnTrigger = {});

 private:
  using ProxyPtr = std::shared_ptr<ColliderProxy>;

  // Throws for a layer that doesn't exist.
  BoundsQuadTree& TreeOf(int32_t layer) { return boundsTrees_.at(static_cast<size_t>(layer)); }
  // Calls visit(collider) for those whose bounds overlap; it may change the world.
  template <class F>
  void ForEachNear(int32_t layer, const LRect& region, F&& visit);

  void CollectMoved();
  void FindContacts(const ProxyPtr& a);
  void OnQuadTreeCollision(ColliderProxy& a, ColliderProxy& b);
  void TestOldPairs();
  void NotifyCollisionEvent(ColliderProxy& a, ColliderProxy& b, ECollisionEvent type);

  // In the order of the world. It outlives the trees, which point to the proxies.
  Collision::SlotTable<int32_t, ProxyPtr> id2Proxy_;
  std::vector<BoundsQuadTree> boundsTrees_;
  std::vector<std::vector<int32_t>> interestingMasks_;

  // Contacts as (id of the mover << 32) + id of the other.
  Collision::PairSet curPairs_, prePairs_;
  // The movers of this pass.
  std::vector<int32_t> tempLst_;
  // Kept for its memory.
  std::vector<int32_t> near_;
};

}  // namespace Lockstep::Collision2D
