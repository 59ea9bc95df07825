// The platform's services, each reached as Service<Clock>() and made at first use by its own Make().
// While a `Replace` lives, its object is used instead, as in tests.
#pragma once

#include <atomic>
#include <memory>

namespace engine {

namespace detail {

template <class T>
struct ServiceSlot {
  static inline std::atomic<T*> standIn{nullptr};
};

}  // namespace detail

template <class T>
T& Service() {
  if (T* const standIn = detail::ServiceSlot<T>::standIn) return *standIn;
  static const std::unique_ptr<T> own = T::Make();
  return *own;
}

template <class T>
class Replace {
 public:
  explicit Replace(T& standIn) : before_(detail::ServiceSlot<T>::standIn.exchange(&standIn)) {}
  ~Replace() { detail::ServiceSlot<T>::standIn = before_; }
  Replace(const Replace&) = delete;

 private:
  T* before_;
};

}  // namespace engine
