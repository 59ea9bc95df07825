// Casts an asset to the class `T`. Returns null if the asset has another class.
#pragma once

#include "engine/TypeBuilder.h"

namespace interface {

template <class T>
T* AssetAs(engine::Object* asset) {
  return asset && asset->GetType().Is(engine::TypeOf<T>()) ? static_cast<T*>(asset) : nullptr;
}

}  // namespace interface
