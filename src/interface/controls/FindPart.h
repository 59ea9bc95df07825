// Finds components of a control's child objects by the children's names.
#pragma once

#include "core/SceneOperations.h"
#include "engine/SceneObject.h"

namespace interface {

// Returns the component `T` of the child object `name`. Null if `above`, the child or the component is
// missing.
template <class T>
T* FindPart(engine::SceneObject* above, std::string_view name) {
  const engine::SceneObject* const part = above ? CommonExtern::FindChild(above, name) : nullptr;
  return part ? part->GetComponent<T>() : nullptr;
}

}  // namespace interface
