// Unused: the program pools with core/ObjectPool.h.
// Pools of sets, and of objects with callbacks for being taken and returned.
#pragma once

#include <memory>
#include <unordered_set>
#include <vector>

#include "core/ObjectPool.h"

namespace VTPool {

template <class T>
using HashSetPool = ContainerPool<std::unordered_set<T>>;

}  // namespace VTPool

namespace VTPackSystem {
using VTPool::HashSetPool;
}  // namespace VTPackSystem

namespace Lockstep::Util {

class IRecyclable {
 public:
  virtual ~IRecyclable() = default;
  virtual void OnReuse() = 0;
  virtual void OnRecycle() = 0;
};

class BaseRecyclable : public IRecyclable {
 public:
  void OnReuse() override {}
  void OnRecycle() override {}
};

// A stack of free objects for each type. Ownership is transferred, so no object can be returned twice.
template <class T>
class Pool {
 public:
  static std::unique_ptr<T> Get() {
    if (pool.empty()) return std::make_unique<T>();
    std::unique_ptr<T> object = std::move(pool.back());
    pool.pop_back();
    return object;
  }
  static void Return(std::unique_ptr<T> val) {
    if (!val) return;
    val->OnRecycle();
    pool.push_back(std::move(val));
  }

 private:
  static inline std::vector<std::unique_ptr<T>> pool;
};

}  // namespace Lockstep::Util
