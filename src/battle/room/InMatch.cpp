/*
 * Looks up the parents for a `StageShow`, which excuses an inactive object in one question and
 * rules it out in the other.
 */
#include "battle/room/InMatch.h"

#include "battle/room/ports/Shows.h"

namespace battle {

bool IsActiveInMatch(const engine::SceneObject& object) {
  if (object.IsActiveInHierarchy()) return true;
  for (const engine::Transform* at = &object.GetTransform(); at; at = at->GetParent()) {
    const engine::SceneObject& above = at->GetSceneObject();
    if (!above.IsActiveSelf() && !above.GetComponent<StageShow>()) return false;
  }
  // An object outside any scene never counts.
  return object.GetScene() != nullptr;
}

bool CanTakePart(const engine::SceneObject& object) {
  return !object.GetComponentInParent<StageShow>(true);
}

}  // namespace battle
