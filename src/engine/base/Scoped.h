// Sets a value as long as it lives, also when an error is thrown; then the old value returns.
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
