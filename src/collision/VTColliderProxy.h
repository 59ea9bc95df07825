// The collider of a simulated object: shapes that follow its VTTransform, a sphere around them for quick
// tests, and the event for its contacts. Add it to the world through VTPhysicsManager.
#pragma once

#include <optional>

#include "collision/ColliderInfo.h"
#include "collision/ColliderShape.h"
#include "collision/VTTransform.h"
#include "core/ReadByTicks.h"

namespace Lockstep::Collision {

class VTCollisionSystem;

enum class ECollisionEvent : int32_t { Enter = 0, Stay = 1, Exit = 2 };

class VTColliderProxy final : public engine::Component, public core::ReadByTicks {
 public:
  // Arguments: (other, type). Raised inside the collision pass; VTCollisionSystem.h says what listeners may
  // do.
  using TriggerEvent = engine::Event<VTColliderProxy&, ECollisionEvent>;

  static void Describe(engine::TypeBuilder<VTColliderProxy>& type);

  TriggerEvent OnTriggerEvent;
  // Call RefreshShapes after changes.
  std::vector<Collision::ColliderInfo> allColliderInfos;
  // A sensor that doesn't block movement. The collision world treats it like any other collider.
  bool IsTrigger = false;
  // The object is carried by another one: the collider touches nothing, even if enabled.
  bool isCarried = false;

  // Scenery: its movement is ignored and it receives no contact events. Rays hit only static colliders.
  bool IsStatic() const { return isStatic_; }
  void IsStatic(bool value);

  // The layer in the simulation: the one set here, or else the object's. Objects change layers for rendering,
  // differently on each device.
  int32_t Layer() const { return layer_ ? *layer_ : GetSceneObject().GetLayer(); }
  void Layer(std::optional<int32_t> layer) { layer_ = layer; }
  // Keeps the object's present layer, unless another one is set.
  void KeepLayer() { Layer(Layer()); }

  // Assigned by the world; kept after removal.
  int32_t ID() const { return id_; }
  // Moved or rebuilt since the world's last test.
  bool IsMoved() const { return isMoved_; }
  void IsMoved(bool value);
  // Encloses all shapes. The sphere's centre is the object's position, so it is larger than needed for shapes
  // beside that position.
  const Sphere& BoundSphere() const { return boundSphere_; }
  Collision::VTTransform* VTTransform() const { return transform_.Get(); }
  bool CanTouch() const { return IsEnabled() && !isCarried; }
  // CanTouch, and the object itself is active; inactive parents are ignored.
  bool IsEnabledAndActive() const { return CanTouch() && GetSceneObject().IsActiveSelf(); }

  // The first shape; logs an error and returns null without one.
  const BaseShape* Collider() const;
  // These functions use the first entry of `allColliderInfos` and throw without one. Getters include the
  // object's scale, setters don't.
  const Collision::ColliderInfo& ColliderInfo() const { return allColliderInfos.at(0); }
  LFloat Height() const;
  void Height(LFloat value);
  LFloat radius() const;
  void radius(LFloat value);
  void size(const LVector3& value);
  void center(const LVector3& value);
  // Multiplies height and radius by `scale` and keeps the collider's foot at the object's position.
  void ScaleCollider(LFloat scale);

  // Builds the shapes, once. Called by the engine's start or by the world, whichever is first.
  void DoInit();
  // Rebuilds the shapes at the current position.
  void RefreshShapes();
  void AddCollider(const ColliderShape& shape, const Collision::ColliderInfo& localInfo);
  Collision::BoundSphere GetBoundSphere() const { return EnclosingSphere(allCollider_); }

  // Moves sphere and shapes. A disabled collider stays where it is; only new shapes are placed.
  void UpdatePosition(const LVector3& pos, bool refreshPrePos);
  void UpdateRotation(const LVector3& forward, const LVector3& up);
  // Follows the transform. Called once a tick.
  void DoUpdate();

  // Whether two enabled colliders touch. The first function tests the spheres before the shapes.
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
  // Whether the next DoUpdate may change something, or the world hasn't processed a movement yet.
  bool IsDue() const;
  // Makes the world update this collider in the next tick.
  void Touch();
  void SetBoundSphere(const LVector3& c, LFloat r);

  std::vector<ColliderShape> allCollider_;
  Sphere boundSphere_;
  engine::Ref<Collision::VTTransform> transform_;
  std::optional<int32_t> layer_;
  bool isStatic_ = false;
  bool isMoved_ = false;
  bool initialized_ = false;
  // True when the shapes are at the sphere's position; false while they are still at the origin, where they
  // are built.
  bool placed_ = false;
  int32_t id_ = 0;
  LVector3 prePos_;

  // The collision world, the slot in it, and the tick in which the shapes changed last.
  VTCollisionSystem* system_ = nullptr;
  int32_t slot_ = 0;
  int32_t changed_ = 0;
};

}  // namespace Lockstep::Collision
