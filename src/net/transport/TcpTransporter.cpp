#include "net/transport/TcpTransporter.h"

#include <boost/asio/post.hpp>
#include <boost/asio/write.hpp>
#include <stdexcept>

#include "core/DispatcherEx.h"
#include "engine/base/Log.h"
#include "net/buffers/MemoryPool.h"
#include "net/transport/SocketHelper.h"
#include "net/transport/SocketThread.h"

namespace PomeloNet {

using Pomelo::Common::BytesPtr;
using Pomelo::Common::MemoryPool;

namespace {

// Receiving is suspended while more bytes than this wait for the main thread.
constexpr size_t kMostBytesWaiting = 4 << 20;

const boost::system::error_code kTimedOut = boost::asio::error::timed_out;

}  // namespace

TcpTransporter::TcpTransporter(const TransportAddress& address, TransportHandlers handlers)
    : Transporter(std::move(handlers)),
      endpoint_(SocketHelper::ParseAddress(address.host), address.port),
      socket_(SocketThread()),
      deadline_(SocketThread()) {}

void TcpTransporter::open() {
  boost::asio::post(socket_.get_executor(), [self = shared_from_this()] {
    if (self->Closed()) return self->OnConnected(boost::asio::error::operation_aborted);
    self->socket_.async_connect(self->endpoint_, [self](const Status& status) { self->OnConnected(status); });
    // Without a limit the system would try for two minutes if packets are dropped on the way.
    self->deadline_.expires_after(self->connectLimit_);
    self->deadline_.async_wait([self](const Status& stopped) {
      Status ignored;
      if (!stopped && !self->writable_) self->socket_.close(ignored);
    });
  });
}

void TcpTransporter::OnConnected(const Status& status) {
  deadline_.cancel();
  if (status) {
    const Status& reason = status == boost::asio::error::operation_aborted ? kTimedOut : status;
    if (!Closed()) engine::Log::Warning("unable to connect to server: {0}", reason.message());
  } else {
    Status ignored;
    // Send small packages without delay.
    socket_.set_option(boost::asio::ip::tcp::no_delay(true), ignored);
    socket_.non_blocking(true, ignored);
    writable_ = true;
    connected_ = true;
  }
  Call(handlers_.connected);
}

void TcpTransporter::receive() {
  if (!connected_) throw std::runtime_error("The socket is not connected");
  boost::asio::post(socket_.get_executor(), [self = shared_from_this()] { self->StartReceiving(); });
}

void TcpTransporter::StartReceiving() {
  if (Closed() || onReceiving_) return;
  onReceiving_ = true;
  socket_.async_read_some(
      boost::asio::buffer(received_),
      [self = shared_from_this()](const Status& status, size_t count) { self->OnReceived(status, count); });
}

void TcpTransporter::OnReceived(const Status& status, size_t count) {
  if (Closed()) return;
  onReceiving_ = false;
  if (status) {
    if (status != boost::asio::error::eof) engine::Log::Error("endReceive exception: {0}", status.message());
    ReportLoss();
    return;
  }
  const uint64_t before = core::DispatcherEx::CountQueued();
  processBytes(std::span(received_).first(count));
  backlog_.actions += core::DispatcherEx::CountQueued() - before;
  backlog_.bytes += count;
  if (!awaiting_) AwaitMainThread();
  heldBack_ = HasTooMuch();
  if (!heldBack_) StartReceiving();
}

bool TcpTransporter::HasTooMuch() const {
  return backlog_.actions > kMostWaiting || backlog_.bytes > kMostBytesWaiting;
}

// Queues an empty action on the main thread. Actions run in order, so when this one is done, all earlier ones
// are done too.
void TcpTransporter::AwaitMainThread() {
  if (backlog_.actions == 0) {
    backlog_ = {};
    return;
  }
  awaiting_ = true;
  awaited_ = backlog_;
  // The destructor of `end` reports that the main thread is done. So the report also comes if the main thread
  // drops its actions without running them.
  const std::shared_ptr<void> end(nullptr, [transport = weak_from_this()](void*) {
    const auto self = transport.lock();
    if (self) boost::asio::post(self->socket_.get_executor(), [self] { self->OnMainThreadDone(); });
  });
  core::DispatcherEx::RunOnMainThread([end] {});
}

void TcpTransporter::OnMainThreadDone() {
  awaiting_ = false;
  backlog_.actions -= awaited_.actions;
  backlog_.bytes -= awaited_.bytes;
  AwaitMainThread();
  if (!HasTooMuch() && heldBack_.exchange(false)) StartReceiving();
}

void TcpTransporter::send(const BytesPtr& package) {
  MemoryPool::Instance->LeakFromFrame(package);
  if (Closed()) {
    MemoryPool::Instance->Free(package);
    return;
  }
  boost::asio::post(socket_.get_executor(), [self = shared_from_this(), package] {
    if (!self->writable_) {
      MemoryPool::Instance->Free(package);
      self->ReportLoss();
      return;
    }
    self->outgoing_.push_back(package);
    if (self->outgoing_.size() == 1) self->StartSending();
  });
}

void TcpTransporter::StartSending() {
  // Write what fits into the socket's buffer now, so that it is still sent if a close follows.
  while (!outgoing_.empty()) {
    const auto bytes = outgoing_.front()->Used();
    Status status;
    const size_t written = socket_.write_some(boost::asio::buffer(bytes.data(), bytes.size()), status);
    if (status && status != boost::asio::error::would_block) return OnSent(status);
    if (written < bytes.size()) {
      boost::asio::async_write(socket_, boost::asio::buffer(bytes.data() + written, bytes.size() - written),
                               [self = shared_from_this()](const Status& end, size_t) {
                                 self->OnSent(end);
                                 self->StartSending();
                               });
      return;
    }
    OnSent(status);
  }
}

void TcpTransporter::OnSent(const Status& status) {
  MemoryPool::Instance->Free(outgoing_.front());
  outgoing_.pop_front();
  if (!status) return;
  // The failed write may have sent a part of a package, so no other package may follow.
  for (const BytesPtr& package : outgoing_) MemoryPool::Instance->Free(package);
  outgoing_.clear();
  ReportLoss();
}

void TcpTransporter::ReportLoss() {
  writable_ = false;
  connected_ = false;
  if (Closed() || std::exchange(lossReported_, true)) return;
  Call(handlers_.disconnected);
}

void TcpTransporter::close() {
  Transporter::close();
  connected_ = false;
  boost::asio::post(socket_.get_executor(), [self = shared_from_this()] { self->ReleaseSocket(); });
}

void TcpTransporter::ReleaseSocket() {
  // Closing the socket ends pending operations with an error.
  writable_ = false;
  Status ignored;
  socket_.shutdown(boost::asio::ip::tcp::socket::shutdown_both, ignored);
  socket_.close(ignored);
}

}  // namespace PomeloNet
