// The collider of a simulated object: shapes built from stored descriptions that follow its VTTransform, one
// sphere around them for quick tests, and the listeners to its contacts. Game code brings it into the world
// through VTPhysicsManager.
#pragma once

#include <optional>

#include "collision/ColliderInfo.h"
#include "collision/ColliderShape.h"
#include "collision/VTTransform.h"

namespace Lockstep::Collision {

class VTCollisionSystem;

enum class ECollisionEvent : int32_t { Enter = 0, Stay = 1, Exit = 2 };

class VTColliderProxy final : public engine::Component {
 public:
  // (other, type); runs inside the collision pass. What it may do there: see VTCollisionSystem.
  using TriggerEvent = engine::Event<VTColliderProxy&, ECollisionEvent>;

  static void Describe(engine::TypeBuilder<VTColliderProxy>& type);

  TriggerEvent OnTriggerEvent;
  // Changes show with the next RefreshShapes.
  std::vector<Collision::ColliderInfo> allColliderInfos;
  // A sensor; the world treats it like any other, movement passes through it.
  bool IsTrigger = false;
  // The object rides on another one: the collider touches nothing, even while it is enabled.
  bool isCarried = false;

  // Scenery: it is not followed when it moves, hears of no contacts, and is all that rays hit.
  bool IsStatic() const { return isStatic_; }
  void IsStatic(bool value);

  // Where the simulation finds it: on its object's layer, unless it was given one. Each device moves objects
  // to other layers for its own picture.
  int32_t Layer() const { return layer_ ? *layer_ : GetSceneObject().GetLayer(); }
  void Layer(std::optional<int32_t> layer) { layer_ = layer; }

  // Given by the world; kept after the proxy has left it.
  int32_t ID() const { return id_; }
  // Moved or rebuilt since the world last tested it.
  bool IsMoved() const { return isMoved_; }
  void IsMoved(bool value);
  // Encloses the shapes around their own centres but follows the object's position, so a shape with a large
  // offset may reach out of it. Content is tuned to that.
  const Sphere& BoundSphere() const { return boundSphere_; }
  Collision::VTTransform* VTTransform() const { return transform_.Get(); }
  // Component enabled and not carried.
  bool CanTouch() const { return IsEnabled() && !isCarried; }
  // Also the object active by itself, whatever its parents are.
  bool IsEnabledAndActive() const { return CanTouch() && GetSceneObject().IsActiveSelf(); }

  // The first shape; logs an error when there is none.
  const BaseShape* Collider() const;
  // Of the first description; getters are scaled by the object, setters are not. Without a description they
  // throw.
  const Collision::ColliderInfo& ColliderInfo() const { return allColliderInfos.at(0); }
  LFloat Height() const;
  void Height(LFloat value);
  LFloat radius() const;
  void radius(LFloat value);
  void size(const LVector3& value);
  void center(const LVector3& value);
  // Height and radius times `scale`, standing on the object's position.
  void ScaleCollider(LFloat scale);

  // Builds the shapes, once; the engine's start or the world, whoever comes first.
  void DoInit();
  // Builds the shapes anew in place.
  void RefreshShapes();
  void AddCollider(const ColliderShape& shape, const Collision::ColliderInfo& localInfo);
  Collision::BoundSphere GetBoundSphere() const { return EnclosingSphere(allCollider_); }

  // Moves sphere and shapes, unless disabled or already there.
  void UpdatePosition(const LVector3& pos, bool refreshPrePos);
  void UpdateRotation(const LVector3& forward, const LVector3& up);
  // Follows the transform, once each tick.
  void DoUpdate();

  // Whether two enabled colliders touch; with the spheres as a quick first test, or by the shapes alone.
  static bool TestColliderProxy(const VTColliderProxy& a, const VTColliderProxy& b);
  static bool TestShapeWithShapeEx(const VTColliderProxy& a, const VTColliderProxy& b);

  void OnCreated() override;
  void OnStarted() override { DoInit(); }

 private:
  friend class Collision::VTTransform;
  friend class VTCollisionSystem;

  void BindTransform();
  ColliderShape MakeShape(const Collision::ColliderInfo& info) const;
  // True when UpdatePosition has nothing to do.
  bool IsAt(const LVector3& pos) const { return placed_ && boundSphere_.c == pos; }
  // Whether the next DoUpdate may change anything or the world still has to take the move.
  bool IsDue() const;
  // Has the world look at it in the next tick.
  void Touch();
  void SetBoundSphere(const LVector3& c, LFloat r);

  std::vector<ColliderShape> allCollider_;
  Sphere boundSphere_;
  engine::Ref<Collision::VTTransform> transform_;
  std::optional<int32_t> layer_;
  bool isStatic_ = false;
  bool isMoved_ = false;
  bool initialized_ = false;
  // The shapes stand where the sphere does; false when just built around the origin.
  bool placed_ = false;
  int32_t id_ = 0;
  LVector3 prePos_;

  // The world it is in, its place there and the tick in which its shapes changed last.
  VTCollisionSystem* system_ = nullptr;
  int32_t slot_ = 0;
  int32_t changed_ = 0;
};

}  // namespace Lockstep::Collision
