// Sets a variable while the Scoped object exists. Its destructor restores the old value, also after an error.
#pragma once

#include <utility>

namespace engine {

template <class T>
class Scoped {
 public:
  Scoped(T& place, T value) : place_(place), before_(std::exchange(place, std::move(value))) {}
  ~Scoped() { place_ = std::move(before_); }
  Scoped(const Scoped&) = delete;

 private:
  T& place_;
  T before_;
};

}  // namespace engine
