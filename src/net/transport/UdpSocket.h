// A non-blocking UDP socket connected to one peer.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

namespace PomeloNet {

class UdpSocket {
 public:
  // Throws if `host` isn't an IP address or can't be reached.
  UdpSocket(const std::string& host, uint16_t port);
  ~UdpSocket();
  UdpSocket(const UdpSocket&) = delete;
  UdpSocket& operator=(const UdpSocket&) = delete;

  // A datagram that can't be sent now is dropped, as if lost on the way.
  void Send(std::span<const uint8_t> datagram);
  // Returns the length of the next datagram; nullopt if there is none. A longer one than `out` is truncated,
  // but its full length is returned.
  std::optional<size_t> Receive(std::span<uint8_t> out);

 private:
  int handle_;
};

}  // namespace PomeloNet
