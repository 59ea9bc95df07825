// Base class of all components of which a match's ticks ask whether they are active. Scripts must not switch
// their objects off on one device alone.
#pragma once

namespace core {

class ReadByTicks {
 protected:
  ~ReadByTicks() = default;
};

}  // namespace core
