/*
 * Stores only local poses and computes world poses on demand by walking up the parents. A
 * transform is listed by its parent, by its scene or by the world, and SetParent and MoveTo shift
 * it between these lists and carry the scene down to its descendants. The setters stamp a
 * transform with a number from one shared counter, from which GetPoseVersion tells whether a world
 * pose may have changed. Scripts go through the functions of ScriptedPose.h instead of calling the
 * setters directly.
 */
#include "engine/Transform.h"

#include <algorithm>

#include "engine/MatrixType.h"
#include "engine/ParentChange.h"
#include "engine/PoseWatch.h"
#include "engine/ScaleWithoutZeros.h"
#include "engine/ScriptedPose.h"
#include "engine/World.h"

namespace engine {
namespace {

// Shared by all transforms, so that a new version exceeds all older ones. With a counter for each
// object, a parent going from 5 to 6 above a child at 9 would leave the child's maximum at 9, and
// the move would go unnoticed.
uint64_t lastVersion = 1;

// Reports to `onPoseRead`, in debug builds only.
void Tell([[maybe_unused]] const Transform& read) {
#ifndef NDEBUG
  if (onPoseRead) onPoseRead(read);
#endif
}

// This and the next two helpers don't call Tell. So a read is reported once, for the object asked
// and not for its ancestors, and SetPosition, SetRotation and SetParent can use them without
// reporting a read.
Quaternion WorldRotation(const Transform& of) {
  const Transform* const parent = of.GetParent();
  return parent ? WorldRotation(*parent) * of.GetLocalRotation() : of.GetLocalRotation();
}

Matrix ToWorld(const Transform& of) {
  const Transform* const parent = of.GetParent();
  const Matrix local = Matrix::Pose(of.GetLocalPosition(), of.GetLocalRotation(), of.GetLocalScale());
  return parent ? ToWorld(*parent) * local : local;
}

Vector3 WorldPosition(const Transform& of) {
  const Transform* const parent = of.GetParent();
  return parent ? ToWorld(*parent).Point(of.GetLocalPosition()) : of.GetLocalPosition();
}

// Product of the scales up to the root, where a scale of 0 counts as 1.
Vector3 GrownLossyScale(const Transform* at) {
  return at ? GrownLossyScale(at->GetParent()).Scale(ScaleWithoutZeros(at->GetLocalScale())) : Vector3::One();
}

}  // namespace

// Gives the local scale for `object` below `parent`, from the scales above it now and those above
// it there. With an unchanged parent the scale is returned as it is, without rounding.
Vector3 GetScaleBelow(const Transform* parent, const Transform& object) {
  if (parent == object.GetParent()) return object.GetLocalScale();
  return KeepSize(object.GetLocalScale(), GrownLossyScale(object.GetParent()), GrownLossyScale(parent));
}

void Transform::Describe(TypeBuilder<Transform>& type) {
  using Self = Transform;
  type.In("Engine").Base<Component>();
  type.Fields<&Self::position_, &Self::rotation_, &Self::scale_>();
  type.Property("parent", &Self::GetParent,
                [](Transform& self, Transform* parent) { SetParentByScript(self, parent); });
  type.Property("childCount", [](Transform& self) { return static_cast<int32_t>(self.GetChildCount()); });
  type.Property(
      "position", [](Transform& self) { return GetPoseForScripts(self).toWorld.t; },
      [](Transform& self, Vector3 position) {
        PlaceByScript(self, {.inWorld = true, .position = position});
      });
  type.Property(
      "localPosition", [](Transform& self) { return GetLocalPoseForScripts(self).position; },
      [](Transform& self, Vector3 position) { PlaceByScript(self, {.position = position}); });
  type.Property(
      "rotation", [](Transform& self) { return GetPoseForScripts(self).rotation; },
      [](Transform& self, Quaternion rotation) {
        PlaceByScript(self, {.inWorld = true, .rotation = rotation});
      });
  type.Property(
      "localRotation", [](Transform& self) { return GetLocalPoseForScripts(self).rotation; },
      [](Transform& self, Quaternion rotation) { PlaceByScript(self, {.rotation = rotation}); });
  type.Property(
      "localScale", [](Transform& self) { return GetLocalPoseForScripts(self).scale; },
      [](Transform& self, Vector3 scale) { PlaceByScript(self, {.scale = scale}); });
  // Only the quaternion is stored, so the angles read back can differ from those set, though they
  // mean the same rotation.
  type.Property(
      "eulerAngles", [](Transform& self) { return GetPoseForScripts(self).rotation.EulerAngles(); },
      [](Transform& self, Vector3 degrees) {
        PlaceByScript(self, {.inWorld = true, .rotation = Quaternion::Euler(degrees)});
      });
  type.Property("forward",
                [](Transform& self) { return GetPoseForScripts(self).rotation * Vector3::Forward(); });
  // The two properties below hand matrices to scripts, so their type is registered along with this
  // one.
  Registry::Add<Matrix>();
  type.Property("localToWorldMatrix", [](Transform& self) { return GetPoseForScripts(self).toWorld; });
  type.Property("worldToLocalMatrix",
                [](Transform& self) { return GetPoseForScripts(self).toWorld.Inverse(); });
  // A negative index needs no check of its own: the cast turns -1 into the largest size_t, for
  // which GetChild throws.
  type.Method("GetChild",
              [](Transform& self, int32_t index) { return &self.GetChild(static_cast<size_t>(index)); });
  type.Methods<&Self::Find>();
  type.Method("SetParent", [](Transform& self, Transform* parent) { SetParentByScript(self, parent); });
  // Scripts choose overloads by their arguments, so the optional flag needs a second entry.
  type.Method("SetParent", [](Transform& self, Transform* parent, bool keepWorldPose) {
    SetParentByScript(self, parent, keepWorldPose);
  });
  type.Method("LookAt", [](Transform& self, Vector3 target) { PlaceByScript(self, {.target = target}); });
}

void DescribeType(TypeBuilder<Matrix>& type) {
  type.In("Engine").Copied();
}

void Transform::Changed() {
  version_ = ++lastVersion;
}

void Transform::SetScene(Scene* scene) {
  // Stopping here relies on a subtree sharing one scene. Only the scene pointers are set; the
  // callers update the lists.
  if (GetSceneObject().scene_ == scene) return;
  GetSceneObject().scene_ = scene;
  for (Transform* child : children_) child->SetScene(scene);
}

// The answer follows from the present parent and scene. Callers therefore leave the old list
// before they change either, and join the new list afterwards.
std::vector<Transform*>& Transform::Siblings() {
  if (parent_) return parent_->children_;
  Scene* const scene = GetSceneObject().scene_;
  return scene ? scene->roots_ : Service<World>().blanks_;
}

// Searches from the end, as mostly the newest siblings leave.
void Transform::LeaveSiblings() {
  auto& siblings = Siblings();
  const auto place = std::find(siblings.rbegin(), siblings.rend(), this);
  // The base of a reverse iterator lies one past its element: for the last of 3 siblings it is
  // index 3, and index 2 is erased. The others keep their order.
  if (place != siblings.rend()) siblings.erase(place.base() - 1);
}

void Transform::MoveTo(Scene& scene) {
  LeaveSiblings();
  SetScene(&scene);
  Siblings().push_back(this);
}

void Transform::SetParent(Transform* parent, bool keepWorldPose) {
  if (parent && !parent->IsAlive()) parent = nullptr;
  if (parent == parent_ || !IsAlive()) return;
  // Checked before anything changes, so that a throw leaves the hierarchy as it was.
  if (parent && (parent == this || parent->IsChildOf(*this))) {
    throw std::logic_error(Format("[{0}] cannot become its own descendant", GetSceneObject().GetName()));
  }
  // World values must be read while the old parent still applies.
  const Vector3 position = WorldPosition(*this);
  const Quaternion rotation = WorldRotation(*this);
  const Vector3 scale = GetScaleBelow(parent, *this);
  // Called before the lists and `parent_` change, so the listener still finds the old hierarchy.
  const auto change = onParentChange ? onParentChange(GetSceneObject(), parent) : nullptr;

  LeaveSiblings();
  parent_ = parent;
  // Without a new parent the scene stays, and the object joins the roots of that scene.
  if (parent) SetScene(parent->GetSceneObject().scene_);
  Siblings().push_back(this);

  // The setters convert world values with the new `parent_`, so they must run after it is set.
  // `scale` is already local to the new parent and is stored directly.
  if (keepWorldPose) {
    SetPosition(position);
    SetRotation(rotation);
    scale_ = scale;
  }
  // Needed even when the local values are kept, as another parent alone can move the object in the
  // world.
  Changed();
  GetSceneObject().RefreshActive();
}

Transform& Transform::GetChild(size_t index) const {
  if (index >= children_.size())
    throw std::out_of_range(Format("[{0}] has no child {1}", GetSceneObject().GetName(), index));
  return *children_[index];
}

Transform& Transform::GetRoot() {
  Transform* at = this;
  while (at->parent_) at = at->parent_;
  return *at;
}

// The walk starts at this object, so an object counts as a child of itself.
bool Transform::IsChildOf(const Transform& ancestor) const {
  const Transform* at = this;
  while (at && at != &ancestor) at = at->parent_;
  return at != nullptr;
}

// Matches the first part of the path and leaves the rest to Find, which comes back here with the
// children. A namesake without the rest doesn't end the search: if only the second of two siblings
// "a" has a child "b", "a/b" finds that child.
Transform* Transform::FindAmong(std::span<Transform* const> siblings, std::string_view path) {
  const size_t slash = path.find('/');
  const std::string_view name = path.substr(0, slash);
  for (Transform* child : siblings) {
    if (child->GetSceneObject().GetName() != name) continue;
    if (slash == path.npos) return child;
    if (Transform* found = child->Find(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

Transform* Transform::FindInTree(std::string_view name) {
  if (GetSceneObject().GetName() == name) return this;
  for (Transform* child : children_) {
    if (Transform* found = child->FindInTree(name)) return found;
  }
  return nullptr;
}

void Transform::SetLocalPosition(Vector3 position) {
  position_ = position;
  Changed();
}
void Transform::SetLocalRotation(Quaternion rotation) {
  rotation_ = rotation;
  Changed();
}
void Transform::SetLocalScale(Vector3 scale) {
  scale_ = scale;
  Changed();
}

Vector3 Transform::GetPosition() const {
  Tell(*this);
  return WorldPosition(*this);
}

Quaternion Transform::GetRotation() const {
  Tell(*this);
  return WorldRotation(*this);
}

Vector3 Transform::GetLossyScale() const {
  return parent_ ? parent_->GetLossyScale().Scale(scale_) : scale_;
}

void Transform::SetPosition(Vector3 position) {
  // Undoes the parent's whole matrix: below an unrotated parent at (10, 0, 0) with scale 2, the
  // world position (14, 0, 0) becomes the local (2, 0, 0).
  const Vector3 local = parent_ ? ToWorld(*parent_).Inverse().Point(position) : position;
  // A parent scaled to 0 has no inverse: keep the old position, as NaN would stay for ever.
  if (std::isfinite(local.x) && std::isfinite(local.y) && std::isfinite(local.z)) SetLocalPosition(local);
}

void Transform::SetRotation(Quaternion rotation) {
  // World rotation is parent times local, so the parent's inverse has to stand on the left. With
  // the parent turned by 90 degrees about an axis, 120 degrees about it becomes 30.
  SetLocalRotation(parent_ ? WorldRotation(*parent_).Inverse() * rotation : rotation);
}

Matrix Transform::GetLocalToWorld() const {
  Tell(*this);
  return ToWorld(*this);
}

// Takes the newest version on the way to the root: 4 here, 9 at the parent and 6 at the root give
// 9. Moving below a parent at 3 still raises the result, because SetParent draws a new number for
// the object itself.
uint64_t Transform::GetPoseVersion() const {
  uint64_t version = version_;
  for (const Transform* at = parent_; at; at = at->parent_) version = std::max(version, at->version_);
  return version;
}

}  // namespace engine
