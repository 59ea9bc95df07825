// Carries packages over TCP. Handlers run on the socket thread, which alone touches the socket.
#pragma once

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <deque>

#include "net/transport/Transporter.h"

namespace PomeloNet {

class TcpTransporter final : public Transporter, public std::enable_shared_from_this<TcpTransporter> {
 public:
  // An attempt to connect that takes longer has failed. For those made from now on.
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
  boost::asio::steady_timer deadline_;  // of the attempt to connect
  const std::chrono::milliseconds connectLimit_ = ConnectLimit;
  std::atomic<bool> connected_ = false;
  std::atomic<bool> heldBack_ = false;

  // The rest belongs to the socket thread.
  bool writable_ = false;
  std::array<uint8_t, 2048> received_{};
  bool onReceiving_ = false;
  // What has been received since the main thread was last known to be done with everything.
  struct Backlog {
    uint64_t actions = 0;  // that it was given
    size_t bytes = 0;
  };
  Backlog backlog_;
  Backlog awaited_;  // the part that it is asked to tell the end of
  bool awaiting_ = false;
  bool lossReported_ = false;
  // The first one is being written. Each goes back to the pool once it is written or given up.
  std::deque<Pomelo::Common::BytesPtr> outgoing_;
};

}  // namespace PomeloNet
