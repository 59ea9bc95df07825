/*
 * Attaches, copies, searches and relayers scene objects through their transforms. `AttachToParent`
 * gets the new scale from `GetAttachedScale` before it changes anything, then writes the local
 * pose and sets the parent. The name search and the layer change also reach into the descendants.
 */
#include "core/SceneOperations.h"

#include "engine/ScaleWithoutZeros.h"

namespace CommonExtern {

void AttachToParent(Transform& self, Transform& parent, core::AttachScaleMode mode) {
  // Must be read before the writes below: both keeping modes work from the object's present scale,
  // which `SetLocalScale` replaces.
  const engine::Vector3 scale = GetAttachedScale(self, parent, mode);
  // Set the local pose first: components that are activated below the parent read it only once.
  self.SetLocalPosition(engine::Vector3::Zero());
  self.SetLocalRotation(engine::Quaternion::Identity());
  self.SetLocalScale(scale);
  // `false` keeps the local values just set, so the object moves to the parent's pose instead of
  // staying where it was.
  self.SetParent(&parent, false);
}

engine::Vector3 GetAttachedScale(const Transform& self, const Transform& parent, core::AttachScaleMode mode) {
  if (mode == core::AttachScaleMode::Identify) return engine::Vector3::One();
  return mode == core::AttachScaleMode::KeepSelfSize ? engine::GetScaleBelow(&parent, self)
                                                     : self.GetLocalScale();
}

void CopyFrom(Transform& self, const Transform& other, bool ignoreScale) {
  self.SetPosition(other.GetPosition());
  self.SetRotation(other.GetRotation());
  // Position and rotation are copied in world space but the scale is local, so under differently
  // scaled parents the sizes can differ.
  if (!ignoreScale) self.SetLocalScale(other.GetLocalScale());
}

engine::Vector3 GetLocalPositionByWorld(const Transform& self) {
  return self.GetWorldToLocal().Direction(self.GetPosition());
}

SceneObject* FindChild(SceneObject* obj, std::string_view name) {
  Transform* const found = obj ? obj->GetTransform().FindInTree(name) : nullptr;
  return found ? &found->GetSceneObject() : nullptr;
}

engine::Vector3 GetScreenPos(const Transform& tra) {
  engine::Vector3 sum;
  for (const Transform* at = &tra; at->GetParent(); at = at->GetParent()) sum += at->GetLocalPosition();
  return sum;
}

void SetLayerIncludeChildren(SceneObject& go, int32_t layer) {
  go.SetLayer(layer);
  ForEachChild(go.GetTransform(),
               [layer](Transform& child) { SetLayerIncludeChildren(child.GetSceneObject(), layer); });
}

}  // namespace CommonExtern
