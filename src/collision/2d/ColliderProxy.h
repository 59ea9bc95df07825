// An object's collider in the 2D world: what it looks like, where it is and who hears of its contacts.
#pragma once

#include "collision/2d/ColliderPrefab.h"
#include "engine/Transform.h"
#include "engine/base/Delegate.h"

namespace Lockstep::Collision2D {

class BoundsQuadTreeNode;

enum class ECollisionEvent : int32_t { Enter = 0, Stay = 1, Exit = 2 };

class ColliderProxy {
 public:
  // (other, type); runs inside the collision pass.
  using TriggerEvent = engine::Event<ColliderProxy&, ECollisionEvent>;
  using FuncOnTriggerEvent = TriggerEvent::Listener;

  ColliderProxy() = default;
  virtual ~ColliderProxy() = default;
  ColliderProxy(const ColliderProxy&) = delete;
  ColliderProxy& operator=(const ColliderProxy&) = delete;

  // Gives it an id, which no other proxy of the process ever has.
  void Init(std::shared_ptr<const ColliderPrefab> p, std::shared_ptr<CTransform2D> trans);
  void Init(std::shared_ptr<const ColliderPrefab> p, LVector2 place, LFloat height = LFloat::zero,
            LFloat heading = LFloat::zero) {
    Init(std::move(p), std::make_shared<CTransform2D>(place, height, heading));
  }

  // The object it was made for.
  engine::Ref<engine::Transform> EngineTransform;
  int32_t Id = 0;
  // The tree of the world that holds it; not to be changed while it is there.
  int32_t LayerType = 0;
  std::shared_ptr<const ColliderPrefab> Prefab;
  std::shared_ptr<CTransform2D> Transform2D;
  // For the owner; the world treats such a proxy like any other.
  bool IsTrigger = false;
  // Never looked at for movement, and hears of no contacts.
  bool IsStatic = false;
  // Since the world last took it.
  bool IsMoved = true;
  TriggerEvent OnTriggerEvent;

  bool IsInWorld() const { return node_ != nullptr; }

  // Notices movement. A slow turn adds up until it exceeds DegGap.
  void DoUpdate();
  static constexpr LFloat DegGap = LFloat::FromRaw(100);

  LVector2 pos() const { return Transform2D->pos; }
  void pos(LVector2 value) { Set(Transform2D->pos, value); }
  LFloat y() const { return Transform2D->y; }
  void y(LFloat value) { Set(Transform2D->y, value); }
  LFloat deg() const { return Transform2D->deg; }
  void deg(LFloat value) { Set(Transform2D->deg, value); }

  const CBaseShape& collider() const { return Prefab->collider(); }
  // Around its own place, and in the world.
  const LRect& GetBound() const { return bound_; }
  LRect GetBounds() const { return {bound_.position() + Transform2D->pos, bound_.size()}; }

  // For derived proxies; see CollisionSystem::TriggerEvent.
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
  // Where it stands in a quadtree; null outside.
  BoundsQuadTreeNode* node_ = nullptr;
};

}  // namespace Lockstep::Collision2D
