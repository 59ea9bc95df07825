// Adds copies of templates to the interface.
#pragma once

#include "engine/Instantiate.h"

namespace engine::ui {

// Copies the template below `parent`, at its origin and on its layer.
inline SceneObject& AddChild(Transform& parent, const SceneObject& prefab) {
  SceneObject& child = Instantiate(prefab, &parent);
  child.SetLayer(parent.GetSceneObject().GetLayer());
  child.GetTransform().SetLocalPosition({});
  child.GetTransform().SetLocalRotation({});
  child.GetTransform().SetLocalScale(Vector3::One());
  return child;
}

}  // namespace engine::ui
