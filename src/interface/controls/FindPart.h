// What designers put below a control, by name.
#pragma once

#include "core/SceneOperations.h"
#include "engine/SceneObject.h"

namespace interface {

// The component of that kind on it; null where any of it is missing.
template <class T>
T* FindPart(engine::SceneObject* above, std::string_view name) {
  const engine::SceneObject* const part = above ? CommonExtern::FindChild(above, name) : nullptr;
  return part ? part->GetComponent<T>() : nullptr;
}

}  // namespace interface
