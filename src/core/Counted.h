// Something that stays loaded while its count is above zero. Whoever holds it by count releases it once.
#pragma once

namespace core {

class Counted {
 public:
  virtual ~Counted() = default;
  virtual void Release() = 0;
};

}  // namespace core
