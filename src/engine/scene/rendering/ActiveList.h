// Base class that keeps a list of all components of one kind that are enabled on active objects. The list has
// no particular order; the code that draws or tests these components goes through it.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace engine {

template <class T>
class ActiveList {
 public:
  static std::span<T* const> Get() { return all_; }

 protected:
  void Join(T& self) {
    if (place_ >= 0) return;
    place_ = static_cast<int32_t>(all_.size());
    all_.push_back(&self);
  }
  void Leave() {
    if (place_ < 0) return;
    all_[static_cast<size_t>(place_)] = all_.back();
    static_cast<ActiveList*>(all_.back())->place_ = place_;
    all_.pop_back();
    place_ = -1;
  }
  ~ActiveList() { Leave(); }

 private:
  static inline std::vector<T*> all_;
  int32_t place_ = -1;
};

}  // namespace engine
