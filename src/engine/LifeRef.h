// A handle to an engine object that also reads as null once the object has returned to its pool. Returned
// objects exist for a while, and a Ref would still find them. Use it to keep a pooled object for longer than
// the current call.
#pragma once

#include "engine/SceneObject.h"

namespace engine {

template <class T>
class LifeRef {
 public:
  LifeRef() = default;
  LifeRef(std::nullptr_t) {}
  LifeRef(T* object) : object_(object), life_(object ? LifeOf(*object) : 0) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> LifeRef(const Ref<U>& object) : LifeRef(object.Get()) {}

  // The object; null once it was destroyed or returned to its pool. Hold the pointer no longer than the
  // current call.
  T* Get() const {
    T* const object = object_.Get();
    return object && life_ != 0 && LifeOf(*object) == life_ ? object : nullptr;
  }
  explicit operator bool() const { return Get() != nullptr; }
  // False for an empty handle; true for any other, even if its object was destroyed or is back in its pool.
  bool WasSet() const { return object_.WasSet(); }
  // Logs and throws GoneReference when not set, destroyed or back in its pool.
  T& operator*() const {
    T* const object = Get();
    return object ? *object : *Ref<T>();
  }
  T* operator->() const { return &**this; }

  // Two handles without a living object are equal, as for Ref.
  bool operator==(const LifeRef& other) const { return Get() == other.Get(); }
  bool operator==(const T* other) const { return Get() == other; }
  bool operator==(std::nullptr_t) const { return Get() == nullptr; }

 private:
  static uint32_t LifeOf(const SceneObject& object) { return object.GetLife(); }
  static uint32_t LifeOf(const Component& component) { return component.GetSceneObject().GetLife(); }

  Ref<T> object_;
  uint32_t life_ = 0;  // GetLife() when the handle was made; 0 without an object, or if it was in its pool
};

}  // namespace engine
