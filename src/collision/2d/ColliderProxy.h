// An object's collider in the 2D world: its shapes, its pose, and the event for its contacts.
#pragma once

#include "collision/2d/ColliderPrefab.h"
#include "engine/Transform.h"
#include "engine/base/Delegate.h"

namespace Lockstep::Collision2D {

class BoundsQuadTreeNode;

enum class ECollisionEvent : int32_t { Enter = 0, Stay = 1, Exit = 2 };

class ColliderProxy {
 public:
  // Arguments: (other, type). Raised inside the collision pass.
  using TriggerEvent = engine::Event<ColliderProxy&, ECollisionEvent>;
  using FuncOnTriggerEvent = TriggerEvent::Listener;

  ColliderProxy() = default;
  virtual ~ColliderProxy() = default;
  ColliderProxy(const ColliderProxy&) = delete;
  ColliderProxy& operator=(const ColliderProxy&) = delete;

  // Assigns an id that is unique in this process.
  void Init(std::shared_ptr<const ColliderPrefab> p, std::shared_ptr<CTransform2D> trans);
  void Init(std::shared_ptr<const ColliderPrefab> p, LVector2 place, LFloat height = LFloat::zero,
            LFloat heading = LFloat::zero) {
    Init(std::move(p), std::make_shared<CTransform2D>(place, height, heading));
  }

  // Transform of the scene object that owns the collider.
  engine::Ref<engine::Transform> EngineTransform;
  int32_t Id = 0;
  // The proxy's layer in the collision world. Don't change it while the proxy is in a world.
  int32_t LayerType = 0;
  std::shared_ptr<const ColliderPrefab> Prefab;
  std::shared_ptr<CTransform2D> Transform2D;
  // For the owner's use; the world treats triggers like other colliders.
  bool IsTrigger = false;
  // Movement is ignored, and no contact events are raised.
  bool IsStatic = false;
  // The collider has moved since the world's last pass.
  bool IsMoved = true;
  TriggerEvent OnTriggerEvent;

  bool IsInWorld() const { return node_ != nullptr; }

  // Sets IsMoved after a movement. A slow rotation is summed up until it exceeds DegGap.
  void DoUpdate();
  static constexpr LFloat DegGap = LFloat::FromRaw(100);

  LVector2 pos() const { return Transform2D->pos; }
  void pos(LVector2 value) { Set(Transform2D->pos, value); }
  LFloat y() const { return Transform2D->y; }
  void y(LFloat value) { Set(Transform2D->y, value); }
  LFloat deg() const { return Transform2D->deg; }
  void deg(LFloat value) { Set(Transform2D->deg, value); }

  const CBaseShape& collider() const { return Prefab->collider(); }
  // GetBound is relative to the collider's position, GetBounds is in world coordinates.
  const LRect& GetBound() const { return bound_; }
  LRect GetBounds() const { return {bound_.position() + Transform2D->pos, bound_.size()}; }

  // For derived classes; called by CollisionSystem::TriggerEvent.
  virtual void OnLPTriggerEnter(ColliderProxy& /*other*/) {}
  virtual void OnLPTriggerStay(ColliderProxy& /*other*/) {}
  virtual void OnLPTriggerExit(ColliderProxy& /*other*/) {}

 private:
  friend class BoundsQuadTree;
  friend class BoundsQuadTreeNode;

  template <class T>
  void Set(T& field, T value) {
    field = value;
    IsMoved = true;
  }

  static inline int32_t autoIncId = 0;

  LVector2 prePos_;
  LFloat preDeg_;
  LRect bound_;
  // The quadtree node that contains the proxy; null outside a world.
  BoundsQuadTreeNode* node_ = nullptr;
};

}  // namespace Lockstep::Collision2D
