// A handle to the only component of a manager class, which the class has as `Instance`. `*` and `->` throw an
// error with the manager's own text before the component is created and after it is destroyed.
#pragma once

#include <stdexcept>

#include "engine/Ref.h"

namespace core {

template <class T>
class ManagerRef : public engine::Ref<T> {
 public:
  constexpr explicit ManagerRef(const char* missing) : missing_(missing) {}
  using engine::Ref<T>::operator=;

  T& operator*() const {
    if (!*this) throw std::runtime_error(missing_);
    return *this->Get();
  }
  T* operator->() const { return &**this; }

 private:
  const char* missing_;  // the text of the error
};

}  // namespace core
