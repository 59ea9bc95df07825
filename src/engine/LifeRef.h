// An engine object in the life that it has now. Pools use objects again: once the pool has taken it back the
// reference reads as none, also when the same object lives anew as somebody else. Whoever keeps one of
// several like objects for longer than the current call keeps it by this.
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

  // The object, or null once that life is over. Hold it no longer than the current call.
  T* Get() const {
    T* const object = object_.Get();
    return object && life_ != 0 && LifeOf(*object) == life_ ? object : nullptr;
  }
  explicit operator bool() const { return Get() != nullptr; }
  // Whether it ever named an object, even one whose life is over.
  bool WasSet() const { return object_.WasSet(); }
  // Using a gone reference is an error that can be caught.
  T& operator*() const {
    T* const object = Get();
    return object ? *object : *Ref<T>();
  }
  T* operator->() const { return &**this; }

  // As with other references, two without a living object are equal.
  bool operator==(const LifeRef& other) const { return Get() == other.Get(); }
  bool operator==(const T* other) const { return Get() == other; }
  bool operator==(std::nullptr_t) const { return Get() == nullptr; }

 private:
  static uint32_t LifeOf(const SceneObject& object) { return object.GetLife(); }
  static uint32_t LifeOf(const Component& component) { return component.GetSceneObject().GetLife(); }

  Ref<T> object_;
  uint32_t life_ = 0;  // 0 also for one that rested in its pool
};

}  // namespace engine
