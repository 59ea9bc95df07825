// Recycles objects that the battle creates and drops in every tick. Each type has its own pool; the object
// released last is reused first. Main thread only. A claimed object returns to its pool when its pointer is
// destroyed.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Log.h"

namespace Vantorel {

// Base class of pooled types. OnEnterPool is called when an object returns. A claimed object keeps its old
// values, so the caller must set all that it needs.
class IPooledObject {
 public:
  virtual ~IPooledObject() = default;
  virtual void OnEnterPool() = 0;
};

template <class T>
class ObjectPool {
 public:
  struct Return {
    void operator()(T* object) const { ObjectPool::TakeBack(std::unique_ptr<T>(object)); }
  };
  // Owns a claimed object. Destroying or releasing it returns the object to the pool, exactly once.
  using Pointer = std::unique_ptr<T, Return>;

  static Pointer Claim() {
    auto& rest = AtRest();
    if (rest.empty()) return Pointer(new T);
    Pointer object(rest.back().release());
    rest.pop_back();
    return object;
  }
  static void Release(Pointer object) { object.reset(); }

  // Ensures that at least `count` objects are free.
  static void Warmup(int32_t count) {
    std::vector<Pointer> claimed;
    for (int32_t i = 0; i < count; ++i) claimed.push_back(Claim());
    for (Pointer& object : claimed) object.reset();
  }
  static void Clear() { AtRest().clear(); }
  static size_t size() { return AtRest().size(); }

 private:
  static void TakeBack(std::unique_ptr<T> object) {
    object->OnEnterPool();
    AtRest().push_back(std::move(object));
  }
  // Never destroyed: static objects may still return their objects while the process ends.
  static std::vector<std::unique_ptr<T>>& AtRest() {
    static auto* const pool = new std::vector<std::unique_ptr<T>>;
    return *pool;
  }
};

}  // namespace Vantorel

namespace VTPool {

// A pool with callbacks. Releasing an object that is free already is ignored, so it can't get two owners.
template <class T>
class ObjectPool {
 public:
  using Action = std::function<void(T&)>;
  // Called once for each new object. The number is its index in Warmup, or otherwise the count of all objects
  // so far.
  using InitAction = std::function<void(T&, int32_t)>;
  explicit ObjectPool(Action actionOnGet = {}, Action actionOnRelease = {}, InitAction actionOnInit = {},
                      int32_t count = 0)
      : mActionOnGet_(std::move(actionOnGet)),
        mActionOnRelease_(std::move(actionOnRelease)),
        mActionOnInit_(std::move(actionOnInit)) {
    Warmup(count);
  }

  // Creates `count` additional objects.
  void Warmup(int32_t count) {
    for (int32_t i = 0; i < count; ++i) {
      T& object = Make();
      if (mActionOnGet_) mActionOnGet_(object);
      if (mActionOnInit_) mActionOnInit_(object, i);
      Release(object);
    }
  }

  // The pool owns all its objects; the reference is valid until the pool is destroyed.
  T& Get() {
    T* object = nullptr;
    if (mStack_.empty()) {
      object = &Make();
      if (mActionOnInit_) mActionOnInit_(*object, static_cast<int32_t>(countAll()));
    } else {
      object = mStack_.back();
      mStack_.pop_back();
    }
    if (mActionOnGet_) mActionOnGet_(*object);
    return *object;
  }
  void Release(T& element) {
    for (const T* resting : mStack_) {
      if (resting != &element) continue;
      engine::Log::Error("Internal error. Trying to destroy object that is already released to pool.");
      return;
    }
    if (mActionOnRelease_) mActionOnRelease_(element);
    mStack_.push_back(&element);
  }
  size_t countAll() const { return all_.size(); }
  size_t countInactive() const { return mStack_.size(); }
  size_t countActive() const { return countAll() - countInactive(); }

 private:
  T& Make() { return *all_.emplace_back(std::make_unique<T>()); }

  std::vector<std::unique_ptr<T>> all_;
  std::vector<T*> mStack_;
  Action mActionOnGet_;
  Action mActionOnRelease_;
  InitAction mActionOnInit_;
};

// Shared pools of containers, which are cleared when released.
template <class Container>
class ContainerPool {
 public:
  static Container& Get() { return Pool().Get(); }
  static void Release(Container& toRelease) { Pool().Release(toRelease); }

 private:
  static ObjectPool<Container>& Pool() {
    static ObjectPool<Container> sListPool({}, [](Container& container) { container.clear(); });
    return sListPool;
  }
};

template <class T>
using ListPool = ContainerPool<std::vector<T>>;

}  // namespace VTPool

namespace VTPackSystem {
using VTPool::ListPool;
using VTPool::ObjectPool;
}  // namespace VTPackSystem
