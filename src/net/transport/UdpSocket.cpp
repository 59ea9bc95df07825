/*
 * Exchanges datagrams with a single peer: the constructor connects the socket, so that send and
 * recv need no address and the system filters out other senders. The constructor either gets a
 * connected handle or throws, so the other methods use the handle unchecked.
 */
#include "net/transport/UdpSocket.h"

#include <sys/socket.h>
#include <unistd.h>

#include <boost/asio/ip/udp.hpp>
#include <cerrno>
#include <system_error>

#include "net/transport/SocketHelper.h"

namespace PomeloNet {

UdpSocket::UdpSocket(const std::string& host, uint16_t port) {
  const boost::asio::ip::udp::endpoint peer(SocketHelper::ParseAddress(host), port);
  handle_ = ::socket(peer.protocol().family(), SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  if (handle_ >= 0 && ::connect(handle_, peer.data(), static_cast<socklen_t>(peer.size())) == 0) return;
  // Keep errno before ::close, which may change it.
  const std::error_code reason(errno, std::generic_category());
  if (handle_ >= 0) ::close(handle_);
  throw std::system_error(reason);
}

UdpSocket::~UdpSocket() {
  ::close(handle_);
}

void UdpSocket::Send(std::span<const uint8_t> datagram) {
  [[maybe_unused]] const auto sent = ::send(handle_, datagram.data(), datagram.size(), MSG_NOSIGNAL);
}

std::optional<size_t> UdpSocket::Receive(std::span<uint8_t> out) {
  // Errors such as a closed port at the peer are reported once; try again after them.
  for (int attempt = 0; attempt < 8; ++attempt) {
    // MSG_TRUNC returns the real length, even beyond out.size(). An empty datagram gives 0, not
    // nullopt.
    const auto count = ::recv(handle_, out.data(), out.size(), MSG_TRUNC);
    if (count >= 0) return static_cast<size_t>(count);
    if (errno == EAGAIN || errno == EWOULDBLOCK) break;
  }
  return std::nullopt;
}

}  // namespace PomeloNet
