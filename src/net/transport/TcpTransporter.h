// Transports packages over TCP. Handlers run on the socket thread, which alone uses the socket.
#pragma once

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <deque>

#include "net/transport/Transporter.h"

namespace PomeloNet {

class TcpTransporter final : public Transporter, public std::enable_shared_from_this<TcpTransporter> {
 public:
  // Time limit for connecting; applies to new connections.
  static inline std::chrono::milliseconds ConnectLimit{15'000};

  TcpTransporter(const TransportAddress& address, TransportHandlers handlers);

  void open() override;
  void receive() override;
  void send(const Pomelo::Common::BytesPtr& package) override;
  bool IsSocketConnected() const override { return connected_ && !Closed(); }
  bool IsHeldBack() const override { return heldBack_; }
  void close() override;

 private:
  using Status = boost::system::error_code;
  void OnConnected(const Status& status);
  void StartReceiving();
  void OnReceived(const Status& status, size_t count);
  bool HasTooMuch() const;
  void AwaitMainThread();
  void OnMainThreadDone();
  void StartSending();
  void OnSent(const Status& status);
  void ReportLoss();
  void ReleaseSocket();

  const boost::asio::ip::tcp::endpoint endpoint_;
  boost::asio::ip::tcp::socket socket_;
  boost::asio::steady_timer deadline_;  // time limit for connecting
  const std::chrono::milliseconds connectLimit_ = ConnectLimit;
  std::atomic<bool> connected_ = false;
  std::atomic<bool> heldBack_ = false;

  // Used only on the socket thread.
  bool writable_ = false;
  std::array<uint8_t, 2048> received_{};
  bool onReceiving_ = false;
  // Received data that the main thread may not have processed yet.
  struct Backlog {
    uint64_t actions = 0;  // number of actions queued on the main thread
    size_t bytes = 0;
  };
  Backlog backlog_;
  Backlog awaited_;  // the part of `backlog_` that AwaitMainThread waits for
  bool awaiting_ = false;
  bool lossReported_ = false;
  // Packages to send; the first one is being written. Each is released to the pool afterwards.
  std::deque<Pomelo::Common::BytesPtr> outgoing_;
};

}  // namespace PomeloNet
