// An object that stays loaded while its reference count is above zero. Call Release once for each counted
// reference.
#pragma once

namespace core {

class CountedLoad {
 public:
  virtual ~CountedLoad() = default;
  virtual void Release() = 0;
};

}  // namespace core
