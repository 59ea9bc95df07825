// Converts IP address texts to socket addresses.
#pragma once

#include <atomic>
#include <boost/asio/ip/address.hpp>
#include <string>

namespace PomeloNet {

class SocketHelper {
 public:
  // Uses IPv6 sockets only; IPv4 addresses are converted to their mapped form.
  static inline std::atomic<bool> mIsIpv6Only = false;

  // Throws if `host` isn't an IP address; names are not resolved.
  static boost::asio::ip::address ParseAddress(const std::string& host);
};

}  // namespace PomeloNet
