// Adds copies of templates to the interface.
#pragma once

#include "engine/Instantiate.h"

namespace engine::ui {

// Adds a copy of the template `prefab` as a child of `parent`, at the origin of its space and on its layer.
inline SceneObject& AddChild(Transform& parent, const SceneObject& prefab) {
  SceneObject& child = Instantiate(prefab, &parent);
  child.SetLayer(parent.GetSceneObject().GetLayer());
  child.GetTransform().SetLocalPosition({});
  child.GetTransform().SetLocalRotation({});
  child.GetTransform().SetLocalScale(Vector3::One());
  return child;
}

}  // namespace engine::ui
