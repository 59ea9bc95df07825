// Transports packages over a KCP session. It has no thread: all work happens inside open() and Update().
#pragma once

#include <mutex>

#include "net/transport/KcpSession.h"
#include "net/transport/Transporter.h"
#include "net/transport/UdpSocket.h"

namespace PomeloNet {

class KcpTransporter final : public Transporter, public std::enable_shared_from_this<KcpTransporter> {
 public:
  KcpTransporter(const TransportAddress& address, TransportHandlers handlers);

  void open() override;
  void receive() override;
  void send(const Pomelo::Common::BytesPtr& package) override;
  void Update() override;
  bool IsSocketConnected() const override;
  void close() override;

 private:
  struct UdpSession {
    explicit UdpSession(const TransportAddress& address);
    UdpSocket socket;
    KcpSession kcp;
  };
  void ReceiveAll();
  // Reads the next bytes of the stream into recvBuffer_. Reduces `datagrams` for each datagram read.
  size_t ReceiveSome(int& datagrams);

  const TransportAddress address_;
  mutable std::mutex mutex_;  // guards the session, never held while a handler runs
  std::unique_ptr<UdpSession> udpSession_;
  std::array<uint8_t, 1024> recvBuffer_{};
  std::atomic<bool> receiving_ = false;
};

}  // namespace PomeloNet
