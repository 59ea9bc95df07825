// An interface that a lower layer calls and a higher one implements: T derives from Port<T>. Until the higher
// layer sets `current`, T's own functions answer.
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
