/*
 * Turns the descriptions in allColliderInfos into shapes and keeps them at the object's transform.
 * MakeShape builds them around the origin, UpdatePosition moves them to the object and fits the
 * enclosing sphere, and SetBoundSphere passes the change on to the collision world. Shapes can be
 * built only once a transform is bound, which OnCreated does and DoInit tries again. DoUpdate
 * compares the position with prePos_ and sets isMoved_, which makes the world search for contacts.
 */
#include "collision/VTColliderProxy.h"

#include <utility>

#include "collision/Overlaps.h"
#include "collision/VTCollisionSystem.h"
#include "engine/base/Log.h"

namespace Lockstep::Collision {
namespace {

// A box gives half its x size, a capsule its own height, other shapes their radius. A box with
// size.x 4 yields 2 here and in RadiusOf.
LFloat HeightOf(const ColliderInfo& info) {
  return info.colType == EColType::AABB      ? info.size.x * LFloat::half
         : info.colType == EColType::Capsule ? info.height
                                             : info.radius;
}

LFloat RadiusOf(const ColliderInfo& info) {
  return info.colType == EColType::AABB ? info.size.x * LFloat::half : info.radius;
}

// A collider knows its transform only from its creation on. Objects above it are created earlier and may ask
// for its size.
LVector3 ScaleOf(const VTColliderProxy& collider) {
  const VTTransform* const transform = collider.VTTransform();
  return transform ? transform->globalScale() : LVector3::one;
}

}  // namespace

void VTColliderProxy::Describe(engine::TypeBuilder<VTColliderProxy>& type) {
  using Self = VTColliderProxy;
  engine::AddTypes<Collision::ColliderInfo, Collision::VTTransform>();
  type.Base<Component>();
  type.Fields<&Self::allColliderInfos, &Self::IsTrigger>();
  type.Field("IsStatic", &Self::isStatic_);
}

void VTColliderProxy::IsStatic(bool value) {
  // Set the flag before Touch: the world reads it there to decide whether its index for rays needs
  // an update.
  isStatic_ = value;
  Touch();
}

void VTColliderProxy::IsMoved(bool value) {
  isMoved_ = value;
  Touch();
}

const BaseShape* VTColliderProxy::Collider() const {
  const BaseShape* const found = FirstShape(allCollider_);
  if (!found) engine::Log::Error("Collider is empty name: {0}", GetSceneObject().GetName());
  return found;
}

LFloat VTColliderProxy::Height() const {
  return HeightOf(ColliderInfo()) * ScaleOf(*this).y;
}

LFloat VTColliderProxy::radius() const {
  return RadiusOf(ColliderInfo()) * ScaleOf(*this).x;
}

void VTColliderProxy::Height(LFloat value) {
  allColliderInfos.at(0).height = value;
  RefreshShapes();
}

void VTColliderProxy::radius(LFloat value) {
  allColliderInfos.at(0).radius = value;
  RefreshShapes();
}

void VTColliderProxy::size(const LVector3& value) {
  allColliderInfos.at(0).size = value;
  RefreshShapes();
}

void VTColliderProxy::center(const LVector3& value) {
  allColliderInfos.at(0).center = value;
  RefreshShapes();
}

// Starts from the unscaled info, not from the getters, as MakeShape applies the object's scale
// itself. Scaled by 1.5, a capsule of height 2 and radius 0.5 gets height 3, radius 0.75 and a
// center at y 1.5.
void VTColliderProxy::ScaleCollider(LFloat scale) {
  Height(scale * HeightOf(ColliderInfo()));
  radius(scale * RadiusOf(ColliderInfo()));
  center({LFloat::zero, HeightOf(ColliderInfo()) / 2, LFloat::zero});
}

void VTColliderProxy::BindTransform() {
  if (transform_) return;
  transform_ = GetComponent<Collision::VTTransform>();
  if (!transform_) return;
  auto& followers = transform_->colliders_;
  std::erase(followers, nullptr);
  followers.emplace_back(this);
  prePos_ = transform_->Pos3();
}

void VTColliderProxy::OnCreated() {
  BindTransform();
}

void VTColliderProxy::DoInit() {
  if (initialized_) return;
  BindTransform();
  prePos_ = transform_->Pos3();
  // The shapes exist already if a size was set earlier; they keep the rotation of that moment.
  if (allCollider_.size() != allColliderInfos.size()) RefreshShapes();
  initialized_ = true;
  if (isStatic_) transform_->IsInterpolate = false;
}

// Types without a case give an empty shape, so shape i still belongs to info i. Boxes of type AABB
// ignore the object's rotation; an OBB takes its axes as they are now.
ColliderShape VTColliderProxy::MakeShape(const Collision::ColliderInfo& info) const {
  const LVector3 scale = transform_->globalScale();
  const LVector3 center = info.center * scale;
  const LVector3 half = info.size * LFloat::half * scale;
  switch (info.colType) {
    case EColType::Sphere:
      return Sphere(center, info.radius * scale.x);
    case EColType::AABB:
      return AABB(center - half, center + half);
    case EColType::Capsule: {
      // Half the axis without the round ends: height 2 and radius 0.5 leave 0.5. A height below
      // twice the radius would turn negative, so it ends at zero.
      const LFloat length = LMath::Max((info.height - 2 * info.radius) * LFloat::half, LFloat::zero);
      return Capsule(center, LVector3::up * length * scale, info.radius * scale.x);
    }
    case EColType::OBB:
      return OBB(center, {transform_->right(), transform_->up(), transform_->forward()}, half);
    default:
      return {};
  }
}

void VTColliderProxy::RefreshShapes() {
  allCollider_.resize(allColliderInfos.size());
  for (size_t i = 0; i < allCollider_.size(); ++i) allCollider_[i] = MakeShape(allColliderInfos[i]);
  // Otherwise UpdatePosition would return at once for an object that hasn't moved and leave the
  // new shapes at the origin.
  placed_ = false;
  UpdatePosition(transform_->position(), false);
  IsMoved(true);
}

// Both lists must grow together, since UpdatePosition pairs them by index.
void VTColliderProxy::AddCollider(const ColliderShape& shape, const Collision::ColliderInfo& localInfo) {
  allCollider_.push_back(shape);
  allColliderInfos.push_back(localInfo);
  placed_ = false;
  UpdatePosition(transform_->position(), false);
}

void VTColliderProxy::UpdatePosition(const LVector3& pos, bool refreshPrePos) {
  // Place new shapes even while disabled: a static collider isn't updated again when it is enabled.
  if (IsAt(pos) || (placed_ && !IsEnabled())) return;
  const size_t count = std::min(allCollider_.size(), allColliderInfos.size());
  if (count > 0) {
    const LQuaternion rotation = transform_->rotation();
    const LVector3 scale = transform_->globalScale();
    for (size_t i = 0; i < count; ++i) {
      BaseShape* const shape = ShapeOf(allCollider_[i]);
      if (shape) shape->UpdatePosition(pos + rotation * allColliderInfos[i].center * scale);
    }
  }
  // The sphere stays centred on the object, so widen it by the distance of the shapes.
  LFloat radius = boundSphere_.r;
  // Only new shapes need a new radius; a mere move keeps it. If their own sphere has radius 1 and
  // lies 2 away from the object, the result is 3.
  if (!std::exchange(placed_, true)) {
    const Collision::BoundSphere bound = GetBoundSphere();
    radius = FirstShape(allCollider_) ? bound.r + (bound.c - pos).magnitude() : LFloat::zero;
  }
  SetBoundSphere(pos, radius);
  // This hides the move from DoUpdate, which then doesn't mark the collider as moved.
  if (refreshPrePos) prePos_ = pos;
}

void VTColliderProxy::UpdateRotation(const LVector3& forward, const LVector3& up) {
  Collision::UpdateRotation(allCollider_, forward, up);
  // Centre and radius stay the same; the call tells the world that the shapes have changed.
  SetBoundSphere(boundSphere_.c, boundSphere_.r);
}

// A disabled collider keeps its shapes where they are but is still marked as moved, so it is
// placed and tested once it is enabled.
void VTColliderProxy::DoUpdate() {
  if (!transform_) return;
  const LVector3 pos = transform_->Pos3();
  UpdatePosition(pos, false);
  if (pos == prePos_) return;
  prePos_ = pos;
  isMoved_ = true;
}

bool VTColliderProxy::IsDue() const {
  return isMoved_ || (transform_ && (transform_->IsCarried() || !IsAt(transform_->Pos3())));
}

void VTColliderProxy::Touch() {
  if (system_ && IsAlive()) system_->Touch(*this);
}

void VTColliderProxy::SetBoundSphere(const LVector3& c, LFloat r) {
  boundSphere_.c = c;
  boundSphere_.r = r;
  if (system_ && IsAlive()) system_->ShapesChanged(*this);
}

bool VTColliderProxy::TestShapeWithShapeEx(const VTColliderProxy& a, const VTColliderProxy& b) {
  return a.CanTouch() && b.CanTouch() && AnyTouch(a.allCollider_, b.allCollider_);
}

bool VTColliderProxy::TestColliderProxy(const VTColliderProxy& a, const VTColliderProxy& b) {
  return Utils::TestSphereSphere(a.boundSphere_, b.boundSphere_) && TestShapeWithShapeEx(a, b);
}

}  // namespace Lockstep::Collision
