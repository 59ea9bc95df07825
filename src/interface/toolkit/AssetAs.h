// An asset as the class that it is, or null when it is something else.
#pragma once

#include "engine/TypeBuilder.h"

namespace interface {

template <class T>
T* AssetAs(engine::Object* asset) {
  return asset && asset->GetType().Is(engine::TypeOf<T>()) ? static_cast<T*>(asset) : nullptr;
}

}  // namespace interface
