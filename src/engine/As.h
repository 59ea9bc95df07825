// `component` as a T, which may be a component class or an interface; null when it isn't one.
#pragma once

#include "engine/Component.h"

namespace engine {

template <class T>
T* As(Component* component) {
  if (!component) return nullptr;
  if constexpr (std::is_base_of_v<Component, T>) {
    return component->GetType().Is(TypeOf<T>()) ? static_cast<T*>(component) : nullptr;
  } else {
    return static_cast<T*>(component->GetType().CastPart(component, TypeOf<Component>(), TypeOf<T>()));
  }
}
template <class T>
const T* As(const Component* component) {
  return As<T>(const_cast<Component*>(component));
}

}  // namespace engine
