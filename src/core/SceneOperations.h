// Helper functions for scene objects: attaching, finding, layers. The simulation doesn't use them.
#pragma once

#include "engine/World.h"

namespace core {

enum class AttachScaleMode { Identify = 0, KeepSelfSize = 1, KeepSelfScale = 2 };

}  // namespace core

namespace CommonExtern {

using engine::SceneObject;
using engine::Transform;

// Makes `self` a child of `parent`, at the parent's pose. The mode sets the size: Identify resets the local
// scale to 1, KeepSelfSize keeps the size in the world, KeepSelfScale the local scale.
void AttachToParent(Transform& self, Transform& parent, core::AttachScaleMode mode);
// The local scale that `AttachToParent` gives.
engine::Vector3 GetAttachedScale(const Transform& self, const Transform& parent, core::AttachScaleMode mode);
void CopyFrom(Transform& self, const Transform& other, bool ignoreScale = false);
// The vector from the world's origin to the object, in the object's own axes and scale.
engine::Vector3 GetLocalPositionByWorld(const Transform& self);
// Searches the object itself and all descendants, including inactive ones.
SceneObject* FindChild(SceneObject* obj, std::string_view name);
template <class Callback>
void ForEachChild(Transform& root, Callback&& callback) {
  for (size_t i = 0; i < root.GetChildCount(); ++i) callback(root.GetChild(i));
}
void SetLayerIncludeChildren(SceneObject& go, int32_t layer);

template <class T>
T* GetComponentInChildren(const SceneObject& go, bool includeInactive) {
  return go.GetComponentInChildren<T>(includeInactive);
}
template <class T>
T* GetComponentInParent(const SceneObject& go, bool includeInactive) {
  return go.GetComponentInParent<T>(includeInactive);
}

// ---- Nothing in the program calls these.
template <class Callback>
void IterationCall(Transform* tra, Callback&& callback) {
  if (!tra) return;
  callback(*tra);
  ForEachChild(*tra, callback);
}
// The sum of the local positions of the object and its ancestors, except the topmost.
engine::Vector3 GetScreenPos(const Transform& tra);
template <class T>
T& AddComponentSafe(SceneObject& go) {
  return go.GetOrAddComponent<T>();
}
template <class T>
void DestroyComponent(SceneObject& go) {
  if (T* component = go.GetComponent<T>()) engine::Service<engine::World>().Destroy(*component);
}
template <class T>
void EnableCompoenent(SceneObject& go) {
  if (T* component = go.GetComponent<T>()) component->SetEnabled(true);
}
template <class T>
void DisableCompoenent(SceneObject& go) {
  if (T* component = go.GetComponent<T>()) component->SetEnabled(false);
}

}  // namespace CommonExtern
