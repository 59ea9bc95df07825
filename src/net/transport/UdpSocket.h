// A non-blocking UDP socket that talks to one peer only.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

namespace PomeloNet {

class UdpSocket {
 public:
  // A host that is no address literal throws, as does an address that cannot be reached from here.
  UdpSocket(const std::string& host, uint16_t port);
  ~UdpSocket();
  UdpSocket(const UdpSocket&) = delete;
  UdpSocket& operator=(const UdpSocket&) = delete;

  // A datagram that cannot be sent now is lost, as it might be on its way.
  void Send(std::span<const uint8_t> datagram);
  // The length of the next datagram, none when nothing waits. One that is longer than `out` is cut short,
  // and its true length returned.
  std::optional<size_t> Receive(std::span<uint8_t> out);

 private:
  int handle_;
};

}  // namespace PomeloNet
