// Which parts of a stage count in its match. The objects of cameras and of the cutscene (`StageShow`) are
// active only while this device shows them, and so is all that stands on or below them. So ticks never ask
// the engine whether a part of the stage is active, but one of the two questions here.
#pragma once

#include "engine/SceneObject.h"

namespace battle {

// ---- For nodes, command points, platforms and places

// Whether the object is active, or hidden only until a camera or the cutscene plays.
bool IsActiveInMatch(const engine::SceneObject& object);
// The same of the component's object; false for a disabled component.
inline bool IsEnabledInMatch(const engine::Component& part) {
  return part.IsEnabled() && IsActiveInMatch(part.GetSceneObject());
}
template <class T>
bool IsActiveInMatch(const engine::Ref<T>& part) {
  return part && IsActiveInMatch(part->GetSceneObject());
}

// ---- For what players see or touch, such as chests, gates, grass, shops and colliders

// False on or below the object of a camera or the cutscene, even while it plays. Doesn't change during a
// match, so the room asks it only once of what it steps.
bool CanTakePart(const engine::SceneObject& object);
// Whether the object is active and can take part.
inline bool TakesPart(const engine::SceneObject& object) {
  return object.IsActiveInHierarchy() && CanTakePart(object);
}

// The first component of `root` or below it for whose object `counts` is true: one of the questions above.
template <class T>
T* FindInMatch(const engine::SceneObject& root, bool (*counts)(const engine::SceneObject&)) {
  for (T* const part : root.GetComponentsInChildren<T>(true)) {
    if (counts(part->GetSceneObject())) return part;
  }
  return nullptr;
}

}  // namespace battle
