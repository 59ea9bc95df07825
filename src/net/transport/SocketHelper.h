// Turns address literals into the addresses that sockets use.
#pragma once

#include <atomic>
#include <boost/asio/ip/address.hpp>
#include <string>

namespace PomeloNet {

class SocketHelper {
 public:
  // Forces sockets of the newer family; an IPv4 address then travels in its mapped form.
  static inline std::atomic<bool> mIsIpv6Only = false;

  // The literal decides the family. A host that is none throws; names are not looked up.
  static boost::asio::ip::address ParseAddress(const std::string& host);
};

}  // namespace PomeloNet
