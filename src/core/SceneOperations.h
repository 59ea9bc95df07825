// What game and interface code does with scene objects: attaching with a rule for the size, finding, layers.
// None of it touches the simulation.
#pragma once

#include "engine/World.h"

namespace core {

enum class AttachScaleMode { Identify = 0, KeepSelfSize = 1, KeepSelfScale = 2 };

}  // namespace core

namespace CommonExtern {

using engine::SceneObject;
using engine::Transform;

// Puts `self` at its new parent's own pose. The size: local scale one, the size it had in the world, or its
// local scale as it was.
void AttachToParent(Transform& self, Transform& parent, core::AttachScaleMode mode);
void CopyFrom(Transform& self, const Transform& other, bool ignoreScale = false);
// The world position turned and scaled into the object's own axes, without its place.
engine::Vector3 GetLocalPositionByWorld(const Transform& self);
// The object itself or a descendant, inactive ones included.
SceneObject* FindChild(SceneObject* obj, std::string_view name);
template <class Callback>
void ForEachChild(Transform& root, Callback&& callback) {
  for (size_t i = 0; i < root.GetChildCount(); ++i) callback(root.GetChild(i));
}
template <class Callback>
void IterationCall(Transform* tra, Callback&& callback) {
  if (!tra) return;
  callback(*tra);
  ForEachChild(*tra, callback);
}
// The sum of the local positions up to, and without, the topmost ancestor.
engine::Vector3 GetScreenPos(const Transform& tra);
void SetLayerIncludeChildren(SceneObject& go, int32_t layer);

template <class T>
T* GetComponentInChildren(const SceneObject& go, bool includeInactive) {
  return go.GetComponentInChildren<T>(includeInactive);
}
template <class T>
T* GetComponentInParent(const SceneObject& go, bool includeInactive) {
  return go.GetComponentInParent<T>(includeInactive);
}
template <class T>
T& AddComponentSafe(SceneObject& go) {
  return go.GetOrAddComponent<T>();
}
template <class T>
void DestroyComponent(SceneObject& go) {
  if (T* component = go.GetComponent<T>()) engine::World::Get().Destroy(*component);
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
