/*
 * Parses an address literal for the endpoints of TcpTransporter and UdpSocket; in IPv6-only mode
 * it logs a line and maps IPv4 into IPv6.
 */
#include "net/transport/SocketHelper.h"

#include "engine/base/Log.h"

namespace PomeloNet {

boost::asio::ip::address SocketHelper::ParseAddress(const std::string& host) {
  namespace ip = boost::asio::ip;
  const ip::address address = ip::make_address(host);
  if (!mIsIpv6Only) return address;
  engine::Log::Info("--->>> AddressFamily IsIpv6Only");
  return address.is_v6() ? address : ip::make_address_v6(ip::v4_mapped, address.to_v4());
}

}  // namespace PomeloNet
