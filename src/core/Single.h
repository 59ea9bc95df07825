// The only object of a class T. T has it as `static constexpr core::Single<T> Instance{};`, and others use it
// as `T::Instance->`. The first use creates the object.
#pragma once

#include <memory>

namespace core {

// The object is never destroyed: threads and destructors may still use it while the process ends.
template <class T>
class Single {
 public:
  T& operator*() const {
    static T* const object = new T;
    return *object;
  }
  T* operator->() const { return &**this; }
};

// `Release` destroys the object, and the next use creates a new one. Main thread only.
template <class T>
class ReleasableSingle {
 public:
  T& operator*() const {
    if (!object_) object_ = std::make_unique<T>();
    return *object_;
  }
  T* operator->() const { return &**this; }
  void Release() const { object_.reset(); }

 private:
  static inline std::unique_ptr<T> object_;
};

}  // namespace core
