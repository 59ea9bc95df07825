// How templates get into the interface.
#pragma once

#include "engine/Instantiate.h"

namespace engine::ui {

// A copy of the template at its parent's own place, on the parent's layer.
inline SceneObject& AddChild(Transform& parent, const SceneObject& prefab) {
  SceneObject& child = Instantiate(prefab, &parent);
  child.SetLayer(parent.GetSceneObject().GetLayer());
  child.GetTransform().SetLocalPosition({});
  child.GetTransform().SetLocalRotation({});
  child.GetTransform().SetLocalScale(Vector3::One());
  return child;
}

}  // namespace engine::ui
