// A checked handle to an engine object: reads as none once the object was destroyed.
// Main thread only.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <type_traits>
#include <utility>

#include "engine/base/Delegate.h"

namespace engine {

class Object;

class GoneReference : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// Engine objects and their handles belong to the thread that used them first; debug builds assert it.
#ifdef NDEBUG
inline void AssertMainThread() {}
#else
void AssertMainThread();
#endif

// Shared by all handles of an object; `object` is null once it was destroyed.
struct Anchor {
  Object* object;
  uint32_t handleCount;
};

class RefBase {
 public:
  RefBase() = default;
  explicit RefBase(const Object* object);
  RefBase(const RefBase& other) : anchor_(other.anchor_) { Hold(); }
  RefBase(RefBase&& other) noexcept : anchor_(std::exchange(other.anchor_, &none_)) {}
  RefBase& operator=(RefBase other) noexcept {
    std::swap(anchor_, other.anchor_);
    return *this;
  }
  ~RefBase() {
    if (anchor_ == &none_) return;
    AssertMainThread();
    if (--anchor_->handleCount == 0) Free(anchor_);
  }

  Object* GetObject() const { return anchor_->object; }
  // False for an empty handle; true for any other, even if its object was destroyed.
  bool WasSet() const { return anchor_ != &none_; }
  // Identifies the object: equal for all its handles, even after the object was destroyed.
  const Anchor* Identity() const { return anchor_; }

 protected:
  [[noreturn]] static void ThrowGone();

 private:
  // Empty handles are not counted, so that records holding them can be made on any thread.
  void Hold() {
    if (anchor_ == &none_) return;
    AssertMainThread();
    ++anchor_->handleCount;
  }
  static void Free(Anchor* anchor);
  static inline constinit Anchor none_{nullptr, 0};
  Anchor* anchor_ = &none_;
};

template <class T>
class Ref : public RefBase {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) : RefBase(object) {}
  template <class U>
  requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Ref(const Ref<U>& other)
      : RefBase(other) {}

  // The object; null when not set or destroyed. Hold the pointer no longer than the current call.
  T* Get() const { return static_cast<T*>(GetObject()); }
  explicit operator bool() const { return GetObject() != nullptr; }
  // Logs and throws GoneReference when not set or destroyed.
  T& operator*() const {
    if (!GetObject()) [[unlikely]]
      ThrowGone();
    return *Get();
  }
  T* operator->() const { return &**this; }

  // Two handles without a living object are equal.
  bool operator==(const Ref& other) const { return GetObject() == other.GetObject(); }
  bool operator==(const T* other) const { return Get() == other; }
  bool operator==(std::nullptr_t) const { return GetObject() == nullptr; }
};

// Lets a Delegate outlive the engine object that it calls.
template <class T>
requires std::is_base_of_v<Object, T>
struct Receiver<T> {
  explicit Receiver(T* object) : handle(object) {}
  // Null for a destroyed object, even while its end callbacks run and its handles work.
  T* Get() const {
    T* const object = handle.Get();
    return object && object->IsAlive() ? object : nullptr;
  }
  bool operator==(const Receiver& other) const { return handle.Identity() == other.handle.Identity(); }
  Ref<T> handle;
};

}  // namespace engine
