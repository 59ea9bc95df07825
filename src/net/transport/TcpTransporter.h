// Carries packages over TCP. Handlers run on the socket thread, which alone touches the socket.
#pragma once

#include <boost/asio/ip/tcp.hpp>
#include <deque>

#include "net/transport/Transporter.h"

namespace PomeloNet {

class TcpTransporter final : public Transporter, public std::enable_shared_from_this<TcpTransporter> {
 public:
  TcpTransporter(const TransportAddress& address, TransportHandlers handlers);

  void open() override;
  void receive() override;
  void send(const Pomelo::Common::BytesPtr& package) override;
  bool IsSocketConnected() const override { return connected_ && !Closed(); }
  void close() override;

 private:
  using Status = boost::system::error_code;
  void OnConnected(const Status& status);
  void StartReceiving();
  void OnReceived(const Status& status, size_t count);
  void StartSending();
  void OnSent(const Status& status);
  void ReportLoss();
  void ReleaseSocket();

  const boost::asio::ip::tcp::endpoint endpoint_;
  boost::asio::ip::tcp::socket socket_;
  std::atomic<bool> connected_ = false;

  // The rest belongs to the socket thread.
  bool writable_ = false;
  std::array<uint8_t, 2048> received_{};
  bool onReceiving_ = false;
  bool lossReported_ = false;
  // The first one is being written. Each goes back to the pool once it is written or given up.
  std::deque<Pomelo::Common::BytesPtr> outgoing_;
};

}  // namespace PomeloNet
