// An object that stays loaded while its reference count is above zero. Call Release once for each counted
// reference.
#pragma once

namespace core {

class Counted {
 public:
  virtual ~Counted() = default;
  virtual void Release() = 0;
};

}  // namespace core
