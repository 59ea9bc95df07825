// Connections over TCP.
#include <boost/asio/write.hpp>
#include <deque>

#include "tests/support/PackageClient.h"
#include "tests/support/StreamListener.h"

namespace game_server {
namespace {

using boost::asio::ip::tcp;
using Status = boost::system::error_code;

// Pending reads and writes hold a shared pointer from Self, so the client and its buffers outlive
// them. Close makes them end with an error, which leads to Cut.
class TcpClient final : public PackageClient {
 public:
  TcpClient(Hub& hub, tcp::socket socket) : PackageClient(hub), socket_(std::move(socket)) {
    // Small packages leave at once instead of waiting to be joined with later ones.
    socket_.set_option(tcp::no_delay(true));
  }

  void Open() { Read(); }

 private:
  void Read() {
    socket_.async_read_some(boost::asio::buffer(buffer_), [self = Self()](const Status& end, size_t count) {
      if (end) return self->Cut();
      // Take copies the bytes, so the next read can reuse buffer_. A read may end in the middle of
      // a package.
      self->Take(std::span(self->buffer_).first(count));
      if (self->IsOpen()) self->Read();
    });
  }

  std::shared_ptr<TcpClient> Self() { return std::static_pointer_cast<TcpClient>(shared_from_this()); }
  void OnPackage(Data package) override {
    in_->CarryStream([this, package = std::move(package)]() mutable { Process(package); });
  }
  void Write(Data package) override {
    const auto write = [this, package = std::move(package)] {
      outgoing_.push_back(package);
      // Only one write runs at a time; the bytes of two overlapping ones could mix. With more than
      // one package queued, the handler in WriteNext continues.
      if (outgoing_.size() == 1) WriteNext();
    };
    out_->CarryStream(write);
  }
  void WriteNext() {
    boost::asio::async_write(socket_, boost::asio::buffer(outgoing_.front()),
                             [self = Self()](const Status& end, size_t) {
                               if (end) return self->Cut();
                               self->outgoing_.pop_front();
                               if (!self->outgoing_.empty()) self->WriteNext();
                             });
  }
  void Close() override {
    Status ignored;
    socket_.close(ignored);
  }

  tcp::socket socket_;
  std::array<uint8_t, 8192> buffer_;
  std::deque<Data> outgoing_;  // the first one is being written
};

}  // namespace

std::unique_ptr<Listener> ListenTcp(Hub& hub) {
  return std::make_unique<StreamListener<TcpClient>>(hub, hub.GetOptions().tcpPort);
}

}  // namespace game_server
