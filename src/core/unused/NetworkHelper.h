// Unused: nothing in the program needs the device's own address.
// Finds the device's own address.
#pragma once

#include <string>

namespace core {

class NetworkHelper {
 public:
  // The first IPv4 address of the device's host name; empty without one.
  static std::string GetLocalIP();
};

}  // namespace core
