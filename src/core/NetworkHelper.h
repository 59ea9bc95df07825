// The device's own address.
#pragma once

#include <string>

namespace core {

class NetworkHelper {
 public:
  // The first IPv4 address of the device's own name; empty when there is none.
  static std::string GetLocalIP();
};

}  // namespace core
