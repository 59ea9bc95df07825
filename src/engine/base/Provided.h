// A pointer to an interface that a lower layer calls and a higher layer implements. While it is not set, `->`
// calls the functions of a plain T.
#pragma once

#include <cstddef>

namespace engine {

template <class T>
class Provided {
 public:
  // `provider` must stay valid while it is set.
  Provided& operator=(T* provider) {
    provider_ = provider;
    return *this;
  }
  // Null if not set.
  T* Get() const { return provider_; }
  explicit operator bool() const { return provider_ != nullptr; }
  bool operator==(std::nullptr_t) const { return provider_ == nullptr; }
  T& operator*() const { return provider_ ? *provider_ : Plain(); }
  T* operator->() const { return &**this; }
  static T& Plain() {
    static T plain;
    return plain;
  }

 private:
  T* provider_ = nullptr;
};

}  // namespace engine
