// What is always there, each reached as Service<Clock>() and made at first use by its own Make().
// While a `ServiceStandIn` lives, its object is used instead, as in tests.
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
class ServiceStandIn {
 public:
  explicit ServiceStandIn(T& standIn) : before_(detail::ServiceSlot<T>::standIn.exchange(&standIn)) {}
  ~ServiceStandIn() { detail::ServiceSlot<T>::standIn = before_; }
  ServiceStandIn(const ServiceStandIn&) = delete;
  static bool Exists() { return detail::ServiceSlot<T>::standIn != nullptr; }

 private:
  T* before_;
};

}  // namespace engine
