// What a lower layer asks of a higher one: an interface T that derives from Port<T>. Where nobody answers, T
// does so itself.
#pragma once

namespace engine {

template <class T>
class Port {
 public:
  static T& Current() {
    static T none;
    return current ? *current : none;
  }
  // Set by the higher layer at the start; outlives its use.
  static inline T* current = nullptr;
};

}  // namespace engine
